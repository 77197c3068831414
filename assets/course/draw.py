"""Draws pictures/ from the world's own models: blender -b -P draw.py -- things cup key

Or flags, or scenes; without a name all of them.

scenes/ has one picture for each activity and chapter, small/ the same smaller, grey/ as it looks while it is locked."""
import math
import os
import sys
import tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
sys.dont_write_bytecode = True
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'world', 'scripts')]

import bpy
import numpy as np
from mathutils import Quaternion, Vector
from PIL import Image, ImageDraw, ImageFont, ImageOps

import kit
import pictures as world
import sky
import source.data as data
import stuff
from kit import WORLD, to_blender
from things import build

OUT = os.path.join(HERE, 'pictures')
THEME = os.path.join(HERE, '..', 'theme')
FONTS = os.path.join(HERE, '..', 'Fonts')


def save(image, name):
    path = os.path.join(OUT, name)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    image.save(path, quality=88, optimize=True)


# ---- rendering without grain


def studio(size, samples, **light):
    kit.studio(size, samples, **light)
    s = bpy.context.scene
    s.render.film_transparent = s.use_nodes = True
    layer = bpy.context.view_layer
    layer.use_pass_normal = layer.use_pass_diffuse_color = True
    nodes = s.node_tree.nodes
    nodes.clear()
    source, out = nodes.new('CompositorNodeRLayers'), nodes.new('CompositorNodeOutputFile')
    out.base_path, out.format.file_format, out.format.color_mode = tempfile.mkdtemp(), 'OPEN_EXR', 'RGBA'
    out.file_slots.clear()
    for name in ('Image', 'Normal', 'DiffCol'):
        out.file_slots.new(name)
        s.node_tree.links.new(source.outputs[name], out.inputs[name])
    return out.base_path


def shoot(folder):
    """Colour, from 0 to 1 as on the screen, and how much of each point is covered."""
    kit.picture(os.path.join(folder, 'all.png'))
    full, normal, paint = (
        world.pixels(os.path.join(folder, f'{name}0001.exr'))[::-1] for name in ('Image', 'Normal', 'DiffCol')
    )
    cover = full[..., 3:]
    paint = paint[..., :3] + 0.02
    light = full[..., :3] / paint
    guide = np.concatenate([normal[..., :3] * 5, paint * 12, cover * 4], axis=2)
    light = blur(light, guide, 4)
    light = blur(full[..., :3] / paint, np.concatenate([guide, np.log(light + 0.02) * 7], axis=2), 6)
    colour = np.clip(light * paint / np.maximum(cover, 1e-4), 0, 1)
    return np.where(colour < 0.0031308, colour * 12.92, 1.055 * colour ** (1 / 2.4) - 0.055), np.clip(cover, 0, 1)


def blur(light, guide, reach):
    """The mean of the neighbours that look alike in the guide."""
    total, weight = np.zeros_like(light), np.zeros(light.shape[:2] + (1,), np.float32)
    h, w = light.shape[:2]
    for dy in range(-reach, reach + 1):
        for dx in range(-reach, reach + 1):
            if dx * dx + dy * dy > reach * reach + 1:
                continue
            a = (slice(max(dy, 0), h + min(dy, 0)), slice(max(dx, 0), w + min(dx, 0)))
            b = (slice(max(-dy, 0), h + min(-dy, 0)), slice(max(-dx, 0), w + min(-dx, 0)))
            like = np.exp(-np.sum((guide[a] - guide[b]) ** 2, axis=2, keepdims=True))
            total[a] += light[b] * like
            weight[a] += like
    return total / weight


# ---- things

LEAN = {'pen': 42, 'key': -38, 'flower': 18, 'bottle': 14, 'ice_cream': 16}  # what is long lies across its picture
TURN = {
    'ticket': 12,
    'star': 0,
    'bicycle': 50,
    'bus': 40,
    'taxi': 40,
    'boat': 50,
}  # all others stand 28 degrees from the front
NO_PICTURE = {'path', 'pond', 'window', 'meeting_room', 'ramp', 'water', 'fence', 'roof'}


def things(*wanted):
    """Everything that has a model: what can be held, and what stands in the places and has a word."""
    models = {
        n[:-4]: ('things/' + n, None)
        for n in os.listdir(os.path.join(WORLD, 'things'))
        if n.endswith('.glb') and n != 'goal_marker.glb'
    }
    models['ball'], models['stairs'] = models['football'], ('places/office.glb', 'stairs')
    # The office's are panes: nobody would know by them what a door is.
    models['door'] = None, 'door'
    for place, words in data.SPOTS.items():
        for word in words.split():
            if word not in NO_PICTURE:
                models.setdefault(word, (f'places/{place}.glb', word))
    for path, node in sorted({models[name] for name in wanted or models}, key=str):
        kit.clear()
        passes = studio((512, 512), 48, sun=kit.norm((-0.50, -0.62, -0.60)), strength=2.9, power=1.1, sky='B4CCD6')
        bpy.data.lights['Sun'].angle = math.radians(40)
        new = world.bring(os.path.join(WORLD, path)) if path else [build('door', kit.shared_palette(), make=stuff.front_door)]
        mesh = next(o for o in new if o.type == 'MESH' and node in (None, o.name))
        for o in new:
            o.hide_render = o != mesh
        mesh.rotation_mode, mesh.rotation_euler, mesh.location = 'XYZ', (0, 0, 0), (0, 0, 0)
        bpy.context.view_layer.update()
        names = [n for n, model in models.items() if model == (path, node)]
        yaw, down = math.radians(TURN.get(names[0], 28)), math.radians(24)
        away = Vector((math.sin(yaw) * math.cos(down), -math.cos(yaw) * math.cos(down), math.sin(down)))
        cam = kit.camera((0, 0, 0), (0, 0, 1), ortho=1)
        cam.rotation_mode = 'QUATERNION'
        cam.rotation_quaternion = (-away).to_track_quat('-Z', 'Y') @ Quaternion(
            (0, 0, 1), math.radians(LEAN.get(names[0], 0))
        )
        axes = np.array(cam.rotation_quaternion.to_matrix()).T
        seen = np.array([mesh.matrix_world @ v.co for v in mesh.data.vertices]) @ axes.T
        low, high = seen.min(axis=0), seen.max(axis=0)
        size = max(high - low)
        cam.data.ortho_scale = max(high[:2] - low[:2]) / 0.92
        cam.location = Vector(((low + high) / 2) @ axes) + away * size * 3
        cam.data.clip_start, cam.data.clip_end = size * 0.01, size * 10
        colour, cover = shoot(passes)
        picture = Image.fromarray((np.concatenate([colour, cover], axis=2) * 255 + 0.5).astype(np.uint8)).resize(
            (256, 256), Image.LANCZOS
        )
        for name in names:
            save(picture, f'things/{name}.png')


# ---- languages

BADGES = {'en': 'En', 'es': 'Es', 'pt': 'Pt', 'fr': 'Fr', 'ar': 'ع', 'ko': '한', 'ja': '日'}


def flags(*_):
    """A badge for each language with its name in short, as its speakers write it."""
    font = {'ar': 'NotoSansArabic-Bold.ttf', 'ko': 'NotoSansKR-Bold.otf', 'ja': 'NotoSansJP-Bold.otf'}
    for code, *_ in data.FLAGS:
        image = Image.new('RGBA', (1024, 1024))
        draw = ImageDraw.Draw(image)
        draw.ellipse(
            (32, 56, 992, 1016), '#DFCBA4'
        )  # white card, a little thick, with a disc in the colour of translations
        draw.ellipse((32, 8, 992, 968), '#FFFFFF')
        draw.ellipse((92, 68, 932, 908), '#22698A')
        letters = ImageFont.truetype(
            os.path.join(FONTS, font.get(code, 'BrambleSans-ExtraBold.ttf')), 520 if code in font else 500
        )
        left, top, right, bottom = draw.textbbox((0, 0), BADGES[code], letters)
        draw.text((512 - (left + right) / 2, 488 - (top + bottom) / 2), BADGES[code], '#FFFFFF', letters)
        save(image.resize((256, 256), Image.LANCZOS), f'flags/{code}.png')


# ---- scenes

# name: place, camera (from, to, angle), people (look, spot or (x, y, z, way they face), clip, second, face, what they
# hold), things (name, x, y, z, turn, scale)
SCENES = {
    'new_user_adv': (
        'station_square',
        ((3.3, 1.55, -12.3), (5.55, 1.15, -7.4), 38),
        [('maya', (5.15, 0, -7.3, -165), 'wave', 0.9, {'smile': 1}), ('player', (4.1, 0, -8.5, 45), 'idle', 1, {})],
        [],
    ),
    'adv_breakfast': (
        'station_square',
        ((-7.2, 1.65, 0.2), (-10.8, 1.25, 1.30), 42),
        [
            ('tom', 'cafe_host', 'talk_open', 1, {'smile': 1}),
            ('player', (-9.3, 0, 2.2, -105), 'idle', 1, {}),
            ('maya', (-9.35, 0, 0.25, -60), 'listen', 1, {'smile': 0.8}),
        ],
        [('sandwich', -10.25, 1.02, 1.45, 60, 1.5), ('cup', -10.25, 1.02, 0.95, 60, 1.2)],
    ),
    'adv_room': (
        'station_square',
        ((11.2, 1.5, -16.2), (8.7, 1.15, -12.07), 42),
        [
            ('amina', (9.0, -0.14, -13.0, 165), 'hand_over', 1.0, {'smile': 1}, 'key'),
            ('player', (8.6, -0.14, -14.7, 2), 'listen', 1, {}),
            ('raj', (9.46, -0.14, -12.65, 160), 'wave', 0.9, {'smile': 1}),
        ],
        [],
    ),
    'adv_picnic': (
        'park',
        ((10.3, 1.9, -11.6), (9.25, 1.0, -8.0), 39),
        [
            ('sofia', (8.46, 0, -7.3, 165), 'talk_open', 1, {'surprise': 0.8}),
            ('leo', (9.34, 0, -6.8, 180), 'think', 1, {}),
            ('maya', (7.5, 0, -8.4, 120), 'idle', 1, {'smile': 1}),
            ('kenji', (10.7, 0, -7.3, 205), 'listen', 1, {}),
        ],
        [
            ('cake', 8.9, 0.77, -8.25, 30, 1.6),
            ('cake', 9.25, 0.77, -8.35, 80, 1.6),
            ('cake', 9.6, 0.77, -8.25, 10, 1.6),
            ('cake', 9.15, 0.77, -7.95, 60, 1.6),
        ],
    ),
    'adv_pond': (
        'park',
        ((-2.9, 1.6, -7.9), (-5.2, 1.15, -3.6), 40),
        [
            ('kenji', (-5.2, 0, -4.3, 150), 'hand_over', 1.0, {'surprise': 0.5}, 'letter'),
            ('player', (-5.35, 0, -6.1, 5), 'idle', 1, {}),
            ('maya', (-4.0, 0, -4.2, -130), 'think', 1, {'smile': 0.6}),
        ],
        [],
    ),
    'adv_job': (
        'office',
        ((-2.9, 1.6, -3.0), (-5.16, 1.15, -5.25), 51),
        [
            ('sofia', 'coffee_host', 'cheer', 0.9, {'smile': 1}),
            ('player', 'coffee_player', 'idle', 1, {}),
            ('maya', (-6.6, 0, -4.0, 115), 'listen', 1, {'smile': 1}),
        ],
        [],
    ),
    'adv_breakfast_pronun': (
        'station_square',
        ((-7.0, 1.62, 0.75), (-9.05, 1.40, 2.15), 32),
        [
            ('maya', (-8.63, 0, 2.08, 128), 'listen', 1, {'say_ee': 1, 'smile': 0.7}),
            ('tom', (-9.65, 0, 2.30, 122), 'idle', 1, {'smile': 1}),
        ],
        [],
    ),
    'adv_picnic_pronun': (
        'park',
        ((9.1, 1.62, -9.85), (8.0, 1.40, -7.3), 30),
        [
            ('maya', (8.39, 0, -7.65, 158), 'listen', 1, {'say_ah': 1, 'smile': 0.5}),
            ('sofia', (7.86, 0, -7.0, 155), 'idle', 1, {'smile': 1}),
        ],
        [],
    ),
    'adv_job_pronun': (
        'office',
        ((-2.85, 1.70, -0.25), (-3.65, 1.43, 2.2), 30),
        [
            ('maya', (-3.32, 0, 1.75, 165), 'listen', 1, {'say_th': 1, 'smile': 0.5}),
            ('grace', (-3.90, 0, 2.35, 162), 'idle', 1, {'smile': 1}),
        ],
        [],
    ),
    'arrival': (
        'station_square',
        ((2.6, 4.6, -14.2), (-2.6, 1.3, 1.5), 44),
        [
            ('caucasian_male1', (0.2, 0, -7.0, 0), 'walk', 0.2, {}),
            ('maya', (1.3, 0, -6.5, -20), 'point', 1.2, {}),
            ('tom', 'cafe_host', 'wipe', 1, {}),
            ('ingrid', 'tickets_host', 'idle_shift', 1, {}),
            ('raj', (-3.4, 0, -3.6, 30), 'phone', 1, {}),
            ('amina', (4.4, 0, -6.9, 20), 'idle', 1, {}),
        ],
        [('suitcase', -0.35, 0, -7.1, 20, 1)],
    ),
    'friends': (
        'park',
        ((1.7, 3.5, -12.9), (-2.2, 0.7, 0), 46),
        [
            ('caucasian_female1', (-0.3, 0, -8.3, 0), 'walk', 0.2, {}),
            ('maya', (0.7, 0, -7.8, -20), 'walk', 0.6, {}),
            ('omar', 'kiosk_host', 'wave', 0.9, {}),
            ('kenji', 'bridge_host', 'wave', 0.9, {}),
            ('ingrid', 'bench', 'sit_chair', 1, {}),
            ('leo', (2.3, 0, -2.0, 200), 'cheer', 0.9, {}),
        ],
        [],
    ),
    'work': (
        'office',
        ((-5.7, 2.2, -4.7), (0.3, 0.85, 2.2), 50),
        [
            ('caucasian_male1', (-2.9, 0, -1.9, 10), 'walk', 0.2, {}),
            ('maya', (-1.8, 0, -2.1, -10), 'walk', 0.6, {}),
            ('kenji', 'reception_host', 'wave', 0.9, {'smile': 1}),
            ('grace', 'meeting_host', 'talk_open', 1, {}),
            ('amina', 'seat_2', 'sit_work', 1, {}),
            ('leo', 'seat_4', 'sit_talk', 1, {}),
            ('sofia', 'sofa', 'sit_chair', 1, {}),
        ],
        [],
    ),
}
SIZE, SAMPLES = (1280, 720), 40
# Players see themselves as they have chosen to be: such a scene has a picture for each.
PLAYERS = {'female': 'caucasian_female1', 'male': 'caucasian_male1'}


def stand(look, where, clip, second, face, holds=None):
    if isinstance(where, str):
        m = bpy.data.objects['actorPosition__' + where].matrix_world
        ahead, at = m.to_3x3() @ Vector((0, -1, 0)), m.translation
        where = (at.x, at.z, -at.y, math.degrees(math.atan2(ahead.x, -ahead.y)))
    arm = world.person(look, where[:3], where[3], clip, second, face)
    if holds:
        bpy.context.view_layer.update()
        hand = arm.matrix_world @ arm.pose.bones['RightHand'].tail
        put(holds, hand.x, hand.z, -hand.y, where[3], 1.3)


def put(name, x, y, z, deg, scale):
    thing = next(o for o in world.bring(os.path.join(WORLD, 'things', name + '.glb')) if o.type == 'MESH')
    thing.rotation_mode, thing.rotation_euler = 'XYZ', (0, 0, math.radians(deg))
    thing.location, thing.scale = to_blender((x, y, z)), (scale,) * 3


def heaven(size):
    """The sky behind a picture."""
    cam = bpy.context.scene.camera
    (w, h), high = size, math.tan(cam.data.angle / 2)
    u, v = np.meshgrid((np.arange(w) + 0.5 - w / 2) / (h / 2) * high, (h / 2 - np.arange(h) - 0.5) / (h / 2) * high)
    d = np.stack([u, v, -np.ones_like(u)], axis=-1) @ np.array(cam.matrix_world.to_3x3()).T
    return sky.colour(np.stack([-d[..., 0], d[..., 2], -d[..., 1]], axis=-1))


def scenes(*names):
    for name in names or SCENES:
        for gender in PLAYERS if any(p[0] == 'player' for p in SCENES[name][2]) else ['']:
            scene(name, gender)


def scene(name, gender):
    place, view, people, extra = SCENES[name]
    kit.clear()
    passes = studio(SIZE, SAMPLES, strength=3.3, power=0.95)
    for o in world.bring(os.path.join(WORLD, 'places', place + '.glb')):
        o.visible_shadow &= not o.name.startswith('backdrop')  # the street gets its sun
    for look, *where in people:
        stand(PLAYERS.get(gender) if look == 'player' else look, *where)
    for t in extra:
        put(*t)
    kit.camera(*view)
    colour, cover = shoot(passes)
    picture = Image.fromarray(((colour * cover + heaven(SIZE) * (1 - cover)) * 255 + 0.5).astype(np.uint8))
    small = picture.resize((512, 288), Image.LANCZOS)
    save(picture, f'scenes/{name}_{gender}.jpg' if gender else f'scenes/{name}.jpg')
    if gender == 'male':
        return
    save(small, f'scenes/small/{name}.jpg')
    if name not in data.CHAPTERS:
        save(ImageOps.colorize(ImageOps.grayscale(small), '#4C6074', '#FBF5E9'), f'scenes/grey/{name}.jpg')


if __name__ == '__main__':
    what, *names = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else ['all']
    for make in (things, flags, scenes) if what == 'all' else (globals()[what],):
        make(*names)
