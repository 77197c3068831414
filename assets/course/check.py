#!/usr/bin/env python3
"""Proves what can be proved without the game: python3 check.py [folder of the world]

Reads every file, follows every reference, and plays each adventure: once without a mistake and once with all of them.
"""
import csv
import json
import os
import re
import struct
import sys
from collections import Counter, defaultdict
from contextlib import contextmanager
from itertools import combinations

sys.dont_write_bytecode = True
import sheets  # noqa: E402
import tables  # noqa: E402
from reading import HERE, LANGUAGES, data, decoded, gendered, in_line, names_in, read, slip  # noqa: E402

WORLD = os.path.abspath(sys.argv[1] if len(sys.argv) > 1 else os.path.join(HERE, '..', 'world'))
THEME = os.path.join(HERE, '..', 'theme')
FONTS = os.path.join(HERE, '..', 'Fonts')
VOICES = os.path.join(HERE, '..', 'sound', 'voices')
# What the game can't do without, and what it plays on without.
problems, gaps = [], []
# What the sheets are to be, by path. They are looked at before they are written.
made = {}


def need(ok, what, told=problems):
    if not ok and what not in told:
        told.append(what)
    return ok


def wish(ok, what):
    return need(ok, what, gaps)


@contextmanager
def looked_at(where):
    """What is so wrong that nobody can look further is told with its place, unless its problems say it already."""
    before = len(problems)
    try:
        yield
    except Exception as error:
        need(len(problems) > before, f'{where}: {slip(error)}')


# ---- reading


def members(pairs):
    need(len({k for k, _ in pairs}) == len(pairs), f'a JSON object has a member twice: {[k for k, _ in pairs][:4]}')
    return dict(pairs)


def text(path):
    return made[path] if path in made else decoded(os.path.join(HERE, path))


def parsed(path):
    """A JSON file that people edit. What is missing is found only behind it, often in the next line."""
    whole = text(path)
    try:
        return json.loads(whole)
    except json.JSONDecodeError as error:
        before = whole[: error.pos].rstrip()
        raise SystemExit(
            f'! {named(path)}, line {before.count(chr(10)) + 1}: no JSON: {error.msg} behind\n'
            f'  {before.rpartition(chr(10))[2].strip()}\n'
            '  The game reads this file itself, and shows nothing of it until this is mended.'
        )


def named(path):
    return os.path.relpath(os.path.join(HERE, path), os.path.join(HERE, '..', '..'))


def within(value):
    """Every object of a JSON file, in its order."""
    if isinstance(value, dict):
        yield value
    for part in value.values() if isinstance(value, dict) else value if isinstance(value, list) else ():
        yield from within(part)


def there_are(names):
    return 'there are ' + (' '.join(sorted(names)) or 'none')


def sheet(name):
    return json.loads(text(f'config/{name}.json'), object_pairs_hook=members)


def table(path):
    rows = [line.split('\t') for line in text(path).rstrip('\n').split('\n')]
    for n, row in enumerate(rows, 1):
        need(len(row) == len(rows[0]), f'{path}, line {n}: {len(row)} columns, not {len(rows[0])}')
    return rows


def glb(path):
    with open(path, 'rb') as f:
        whole = f.read()
    return json.loads(whole[20 : 20 + struct.unpack('<I', whole[12:16])[0]])


def merge(base, patch, name):
    """A patch changes cells of rows with the same id and adds the others."""
    for page, rows in patch.items():
        mine = {r['id']: r for r in base.setdefault(page, [])}
        for row in rows:
            if row['id'] in mine:
                mine[row['id']].update(row)
            else:
                need(name.startswith('lesson_'), f"{name}: {page} has no row {row['id']} to change")
                base[page].append(dict(row))
    return base


# ---- the language in the cells

SCRIPT_VARIABLES = {'LAST_CORRECT_ANSWER': bool, 'LAST_INCORRECT_ANSWER_INDEX': int, 'PLAYER_NAME': str}
VARIABLES = dict(SCRIPT_VARIABLES)
ACTIONS = {
    'grant_resources': ['amounts'] * 4,
    'create_resource': ['name'],
    'set_resource': ['resource', 'number'],
    'if_resource_matches': ['condition', 'actions', 'actions'],
    'goto_quest': ['name'],
    'popup': ['name'],
    'set_global': ['name', 'name'],
    'rewind': ['number'],
    'ffwd': ['number'],
    'if_input_correct': ['actions'],
    'if_global_matches': ['condition', 'actions', 'actions'],
}
EXAMPLE_OF = {
    'actions': 'set_resource(met_amina,1)',
    'amounts': '1*SOFT',
    'count test': 'met_amina>=1',
    'variable test': '[DONE_hello]==true',
    'variable': '[PLAYER_NAME]',
}
COMPARE = re.compile(r'==|>=|<=|!=|>|<')
TEST = {
    '==': lambda a, b: a == b,
    '!=': lambda a, b: a != b,
    '>': lambda a, b: a > b,
    '<': lambda a, b: a < b,
    '>=': lambda a, b: a >= b,
    '<=': lambda a, b: a <= b,
}


def kind(cell):
    """The first that fits decides, whatever else is in the text."""
    compares = bool(COMPARE.search(cell) or '&&' in cell or '||' in cell)
    if '(' in cell or ')' in cell:
        return 'actions'
    if '[' in cell or ']' in cell:
        return 'variable test' if compares else 'variable'
    if any(c in cell for c in '+-*/'):
        return 'amounts'
    return 'count test' if compares else 'link' if '@' in cell else 'nothing'


def arguments(cell):
    """Split at commas outside parentheses. Only one level counts: the next closing one ends it."""
    parts, inside = [''], False
    for c in cell:
        inside = c == '(' or inside and c != ')'
        if c == ',' and not inside:
            parts.append('')
        else:
            parts[-1] += c
    return [p for p in parts if p]


def statements(cell):
    for part in cell.split(';'):
        name, _, rest = part.partition('(')
        yield name.strip(), arguments(rest.rpartition(')')[0])


def clauses(cell):
    """Left side, operator and right side of each comparison, with the word that joins it to the ones before."""
    pieces = re.split(r'(&&|\|\|)', cell.replace(' ', ''))
    for joined, clause in zip([None] + pieces[1::2], pieces[::2]):
        yield joined, *re.fullmatch(r'(.*?)(==|>=|<=|!=|>|<)(.*)', clause).groups()


def amounts(cell):
    return [(int(n), r) for n, r in (t.replace(' ', '').split('*') for t in cell.split(';'))]


def no_resource(where, name):
    known = [*data.COUNTED, *data.BAG, *data.MEMORY]
    return f'{where}: nothing is counted as {name}; COUNTED, BAG and MEMORY in source/data.py have {" ".join(known)}'


def check_cell(cell, where, resources, want):
    """Would the game understand it as it is meant?"""
    what, where = kind(cell), f'{where}: {cell}'
    wanted = f'{where}: here stands something like {" or ".join(EXAMPLE_OF[one] for one in want)}'
    if not need(what in want, wanted):
        return
    try:
        if what == 'actions':
            need(cell.count('(') == cell.count(')'), f'{where}: a parenthesis is missing')
            for name, given in statements(cell):
                if not need(name in ACTIONS, f'{where}: nothing is called {name}; {there_are(ACTIONS)}'):
                    continue
                # More amounts, and what happens otherwise, can be left out.
                least = {'grant_resources': 1, 'if_resource_matches': 2, 'if_global_matches': 2}
                need(
                    least.get(name, len(ACTIONS[name])) <= len(given) <= len(ACTIONS[name]),
                    f'{where}: {name} takes {len(ACTIONS[name])}, not {len(given)}',
                )
                for value, type_ in zip(given, ACTIONS[name]):
                    if type_ == 'resource':
                        need(value in resources, no_resource(where, value))
                    elif type_ == 'number':
                        need(converts(value, int), f'{where}: {value} is no number')
                    elif type_ != 'name':
                        check_cell(
                            value,
                            where,
                            resources,
                            {
                                'amounts': ['amounts'],
                                'actions': ['actions'],
                                'condition': ['count test', 'variable test'],
                            }[type_],
                        )
        elif what == 'variable test':
            for _, left, _, right in clauses(cell):
                name = left.strip('[]')
                if not need(left == f'[{name}]', wanted) or not need(
                    name in VARIABLES, f'{where}: nothing sets {name}; {there_are(VARIABLES)}'
                ):
                    continue
                type_ = VARIABLES[name]
                need(converts(right, type_), f'{where}: {right} is ' + WRONG[type_])
        elif what == 'variable':
            need(
                re.findall(r'\[(.*?)\]', cell)[0] in VARIABLES and cell.count('[') == 1, f'{where}: one known variable'
            )
        elif what == 'count test':
            for _, left, _, right in clauses(cell):
                need(left in resources, no_resource(where, left))
                need(converts(right, int), f'{where}: {right} is no number')
        elif what == 'amounts':
            terms = [r for _, r in amounts(cell)]
            need(len(set(terms)) == len(terms), f'{where}: a resource is there twice')
            for resource in terms:
                need(resource in resources, no_resource(where, resource))
    except (ValueError, KeyError, AttributeError):
        need(False, wanted)


# ---- the world

# By place, the spots of each kind and the times of day that it shows; and whether a look is a man's or a woman's.
places, times, looks = {}, {}, {}


def read_world():
    for name in data.PLACES:
        places[name] = defaultdict(list)
        for part in (os.path.join('levels', 'parts', name + '.json'), os.path.join('world', 'places', name + '.glb')):
            if not os.path.exists(os.path.join(os.path.dirname(WORLD), part)):
                raise SystemExit(f'! {tables.in_data("PLACES", name)}: there is no assets/{part}')
        level = parsed(os.path.join(os.path.dirname(WORLD), 'levels', 'parts', name + '.json'))
        # The level adds spots of its own to the place's.
        added = [node for part in level['children'] for node in part.get('children', [])]
        times[name] = {one['label'] for one in within(level) if one.get('type') == 'ShownByLabel'}
        for node in glb(f'{WORLD}/places/{name}.glb')['nodes'] + added:
            label, _, id_ = node.get('name', '').partition('__')
            if id_:
                places[name][label].append(id_)
    for name in names_in(f'{WORLD}/looks', '*.txt'):
        path = f'{WORLD}/looks/{name}'
        gender = ''.join(text(path).split('\n')[1:2]).partition(',')[0]
        need(gender in ('male', 'female'), f'{named(path)}, line 2: it begins with neither male nor female')
        looks[name[:-4]] = gender


def rules_of(file):
    """How many spots of each kind there must be, and may be."""
    rules = {}
    for n, line in enumerate(text(file).split('\n'), 1):
        with in_line(named(file), n, line):
            if rule := re.split('//|#', line)[0].strip():
                parts = re.fullmatch(r'([A-Za-z0-9]+)\s+(\d+)(?:-(\d+)|(\+))?', rule)
                assert parts, 'this is no rule such as "vocab 20+"'
                label, least, most, is_open = parts.groups()
                assert label.lower() not in rules, f'{label} is there twice'
                rules[label.lower()] = int(least), 10**9 if is_open else int(most or least)
    return rules


def check_rules():
    """Each place must hold what its own rules ask for and those for all, and nothing that they don't name."""
    for place, spots in places.items():
        at, found = tables.in_data('PLACES', place), Counter({label.lower(): len(ids) for label, ids in spots.items()})
        for file in (f'rules/{place}.txt', '../adventure/rules.txt'):
            rules = rules_of(file)
            for label, (least, most) in rules.items():
                need(
                    least <= found[label] <= most,
                    f'{at}: {found[label]} {label}, and {named(file)} wants '
                    + (f'{least} or more' if most == 10**9 else f'{least} to {most}'),
                )
            for label in spots:
                need(label.lower() in rules, f'{at}: it has spots {label}, and {named(file)} says nothing about them')
        for label, ids in spots.items():
            need(len(set(ids)) == len(ids), f'{at}: two spots {label} with one id')


# ---- adventures


def screens():
    """Every object of the game's screens, as its name and its components."""
    assets = os.path.join(HERE, '..')
    for folder in ('adventure', 'loader', 'map', 'menus', 'Popups', 'scenes', 'theme'):
        for name in names_in(os.path.join(assets, folder), '**/*.json'):
            if not os.path.basename(name).startswith(('Demo', 'Gallery')):
                yield from within(parsed(os.path.join(assets, folder, name)))


SCREENS = list(screens())
# What scripts can point at, and which menus they can open.
WIDGETS = {one['expression'] for one in SCREENS if one.get('type') == 'WidgetToolView'}
MENUS = {m[1] for one in SCREENS if (m := re.search(r'\?menu=(\w+)', str(one.get('name', ''))))}

SETTINGS = {  # needed, then the others
    str: 'first_goal companion_actor player_actor level_name level_url intro_text avatar_url system_name '
    'skybox_pos_z skybox_neg_z skybox_pos_x skybox_neg_x skybox_pos_y skybox_neg_y',
    int: 'hint_count',
    float: 'ambient_audio_fade_time',
    bool: 'save_enabled dev_mode_enabled',
}
MORE_SETTINGS = {
    str: 'player_appearance_male player_appearance_female skybox_dynamic_url skybox_dynamic_name tracking_code '
    'player_spawn_location questMode audio_url_prefix face_anim_url_prefix audio_url_prefix_native '
    'face_anim_url_prefix_native',
    float: 'save_interval avatar_walk_speed avatar_run_speed avatar_run_distance goal_engage_distance '
    'goal_engage_time_limit goal_engage_actor_teleport_distance goal_reposition_follower_distance max_speedup_value '
    'ducked_ambient_volume loading_ambient_volume reward_popup_timeout_normal reward_popup_timeout_tutorial '
    'vocab_label_max_distance vocab_label_inside_object_distance',
    bool: 'free_navigation_enabled active_goal_only_mode use_native_goals',
}
COURSE_SETTINGS = {  # those in data.py
    str: 'map_resume_focus skill_level_info ftm_welcome_screen newGameInitAction existingGameInitAction backgroundScene '
    'backgroundImage gaTrackingCode_ios gaTrackingCode_android gaTrackingCode_other touch_tag_tutorial_level '
    'vocab_audio_path vocab_default word_meter_chime_url lexicon_empty_chart_entry lexicon_empty_chart_replace '
    'lexicon_foreign_alphabet lexicon_native_alphabet challenge_popup backgroundColor '
    'mailing_list_url terms_of_use_link privacy_policy_link',
    float: 'intro_delay backgroundCameraSpeed FPSmin FPSmax FPSinactivityTime idle_timeout market_version '
    'required_stars_to_pass rating_pause adv_energy_replay adv_energy_firstplay adv_energy_max adv_energy_seconds '
    'required_times_for_earning_word arabic_line_width_multiplier notification_wait_time invite_reward',
    bool: 'update_last_played_on_complete autoadvance open_adventure_on_skill_select show_level_select '
    'show_skill_select use_activity_icon_for_screens show_tag_system force_touch_tag_tutorial_ever_time '
    'underline_lexicon_chart_title underline_lexicon_chart_column_titles lexicon_use_empty_icon_chart',
}
NEEDS_ACTOR = {
    'follow',
    'unfollow',
    'look_at',
    'navigate',
    'prompt',
    'prompt_correction',
    'input_choice',
    'input_sorting',
    'input_wordscramble',
    'inventory_choice',
    'feedback',
}
CAMERAS = ('', 'DEFAULT', 'FACE', 'OBJECT', 'FOLLOW', 'SIMPLE', 'STATIONARY')
HIGHLIGHTS = ('arrow', 'particles', 'label', 'modal', 'press', 'clear', 'block')
IL, L1 = 'text_IL_spkr_{}_to_addressee_{}', 'text_L1_translation_spkr_{}_to_addressee_{}'
GENDERS = [(s, a) for s in ('male', 'female') for a in ('male', 'female')]


def as_variable(value):
    """What set_global makes of a text."""
    if value.strip().lower() in ('true', 't', '1', 'yes', 'y'):
        return True
    return int(value) if re.fullmatch(r'\s*[+-]?\d+\s*', value) else value


WRONG = {bool: 'neither true nor false', int: 'no number', float: 'no number', str: 'no text'}


def converts(value, type_):
    try:
        return value.lower() in ('true', 'false') if type_ is bool else type_(value) is not None
    except ValueError:
        return False


WANTED = {bool: "'true' or 'false'", int: "a number, as '10'", float: "a number, as '1.5'", str: "a text, as 'park'"}


def check_settings(config, where, *groups):
    types = {name: type_ for group in groups for type_, names in group.items() for name in names.split()}
    for name, value in config.items():
        if need(name in types, f'{where(name)}: no setting {name}; {there_are(types)}'):
            need(
                isinstance(value, str) and converts(value, types[name]),
                f'{where(name)}: it wants {WANTED[types[name]]}, not {value!r}',
            )


def english(line, where):
    signs = dict.fromkeys(re.findall(r"--|  |[^A-Za-zé ,.?!':“”-]", line))
    wish(line and not signs, f'{where}: voices trip over "{" ".join(signs)}": {line}')


def sound_alike(a, b):
    """Do they differ only in an unstressed vowel, as "a", or in the end of "can't"?"""
    short, long = sorted((a, b), key=len)
    return any(
        long[:i] + long[i + 1 :] == short
        and (sound == 'AH' or sound in ('T', 'D') and i > 0 and long[i - 1][0] not in 'AEIOU')
        for i, sound in enumerate(long)
    )


class Sheet:
    def __init__(self, name, resources, lines, written, file='', pages=None):
        self.name, self.resources, self.lines, self.used = name, resources, lines, set()
        self.written, self.file = written, file or f'source/{name}.txt'
        self.pages = pages or sheet(name)
        for page, rows in self.pages.items():
            ids = set()
            for id_ in (row['id'] for row in rows):
                need(id_ and id_.lower() not in ids, f'{self.where(page, id_)}: {page} has a row with this id already')
                ids.add(id_.lower())
            need(len({tuple(r) for r in rows}) <= 1, f'{name}, {page}: not every row has the same columns')
        self.rows = {page: {r['id']: r for r in rows} for page, rows in self.pages.items()}
        self.config = {i: r['value'] for i, r in self.rows['Config'].items()}
        level = self.config['level_name']
        if level not in places:
            raise SystemExit(f'! {self.where("Config", "level_name")}: no place {level}; {there_are(places)}')
        self.place = places[level]

    def where(self, page, id_):
        """The line that a row comes from."""
        line = self.written.get((page, id_))
        return f'{self.file}, line {line} ({id_})' if line else f'{self.name}, {page}, {id_}'

    def memory(self):
        """What the scripts can ask: which goals were played, and which things the player has or has handed over."""
        return ['DONE_' + goal for goal in self.rows['Goals']] + ['GOT_' + thing for thing in self.asked_for()]

    def set_by_scripts(self):
        """Names and values that set_global gives, read as the game reads them."""
        for row in [*self.pages['ScriptElements'], *self.pages['Goals']]:
            for name, value in re.findall(r'set_global\((\w+),([^()]*?)\)', row['on_complete_actions']):
                yield name, as_variable(value)

    def asked_for(self):
        return [e['param3'] for e in self.pages['ScriptElements'] if e['action_name'] == 'inventory_choice']

    def spot(self, label, id_, where):
        return need(
            id_ in self.place[label],
            f'{where}: no {label} called {id_} in {self.config["level_name"]}; {there_are(self.place[label])}',
        )

    def there(self, page, id_, what, where):
        return need(id_ in self.rows[page], f'{where}: no {what} {id_}; {there_are(self.rows[page])}')

    def check(self):
        VARIABLES.clear()
        VARIABLES.update(SCRIPT_VARIABLES)
        VARIABLES.update({name: bool for name in self.memory()})
        VARIABLES.update({name: type(value) for name, value in self.set_by_scripts()})
        for names in SETTINGS.values():
            for n in names.split():
                need(n in self.config, f'{self.name}: the setting {n} is missing')
        check_settings(self.config, lambda name: self.where('Config', name), SETTINGS, MORE_SETTINGS)
        for n in ('companion_actor', 'player_actor'):
            need(self.config[n] in self.rows['Actors'], f'{self.name}: {n}')
        self.check_order()
        for page, look in (
            ('Actors', self.check_actor),
            ('Labels', self.check_label),
            ('ScriptItems', self.check_item),
            ('Goals', self.check_goal),
            ('ScriptContent', self.check_line),
            ('ScriptElements', self.check_element),
            ('AmbientAnimations', self.check_ambience),
        ):
            for id_, row in self.rows[page].items():
                where = self.where(page, id_)
                with looked_at(where):
                    look(row, where)
        for quest in self.pages['Quest']:
            check_cell(quest['on_finish_actions'], self.where('Quest', quest['id']), self.resources, ['actions'])
        for page in ('ScriptContent', 'ScriptItems'):
            for id_ in self.rows[page]:
                wish(id_ in self.used, f'{self.where(page, id_)}: nobody uses it')

    def check_actor(self, a, where):
        self.spot('actorPosition', a['position'], where)
        other = next(one['id'] for one in self.pages['Actors'] if one['position'] == a['position'])
        need(other == a['id'], f'{where}: {other} begins at {a["position"]} already')
        need(a['gender'] in ('male', 'female'), f'{where}: {a["gender"]} is neither male nor female')
        for look in filter(None, (a['appearance'], a['appearance_alternative'])):
            gender = 'female' if look == a['appearance_alternative'] else a['gender']
            need(
                looks.get(look) == gender,
                f'{where}: no {gender} look {look}; {there_are(name for name in looks if looks[name] == gender)}',
            )

    def check_label(self, label, where):
        time, level = label['id'], self.config['level_name']
        if ('Labels', time) in self.written:
            need(time in times[level], f'{where}: {level} shows no time {time}; {there_are(times[level])}')

    def check_item(self, item, where):
        if item['spawn_location'] not in self.rows['Actors']:
            self.spot('itemLocation', item['spawn_location'], where)
        need(
            os.path.exists(f"{WORLD}/{item['pack_url']}.glb"),
            f"{where}: assets/world has no {item['pack_url']}.glb; "
            + there_are(name[:-4] for name in os.listdir(f'{WORLD}/things') if name.endswith('.glb')),
        )

    def check_ambience(self, a, where):
        self.spot('goalAmbientAnimation', a['animation'], where)
        self.spot('actorPosition', a['animate_location'], where)
        self.there('Actors', a['actor@Actors'], 'actor', where)
        self.there('Goals', a['goal@Goals'], 'goal', where)
        if a['conditional_expr']:
            check_cell(a['conditional_expr'], where, self.resources, ['variable test', 'count test'])
        if a['on_loop_actions']:
            check_cell(a['on_loop_actions'], where, self.resources, ['actions'])

    def check_order(self):
        goals, order, at = self.rows['Goals'], [], self.config['first_goal']
        while at and at not in order:
            order.append(at)
            at = goals.get(at, {'on_complete_next_goal': ''})['on_complete_next_goal']
        need(order == list(goals) and not at, f'{self.name}: the goals do not follow one another')

    def check_goal(self, goal, where):
        cast = {}
        stands = {a['position']: id_ for id_, a in self.rows['Actors'].items()}
        if goal['location'] and not self.spot('goalLocation', goal['location'], where):
            return
        for one in re.split('[,; ]+', goal['cast@Actors']):
            actor, spot = re.fullmatch(r'([^()]*)(?:\((.*)\))?', one).groups()
            cast[actor] = spot
            if self.there('Actors', actor, 'actor', where) and spot:
                self.spot('actorPosition', spot, where)
                need(stands.get(spot, actor) == actor, f'{where}: {stands.get(spot)} stands at {spot} already')
        spots = [s for s in cast.values() if s]
        need(len(set(spots)) == len(spots), f'{where}: two people on one spot')
        if goal['location']:
            self.spot('goalIndicatorPosition', goal['location'], where)
            need(cast.get(self.config['player_actor']), f'{where}: the player has no spot')
        else:
            who, spot = next(iter(cast.items()))
            need(
                spot,
                f'{where}: nothing shows where it begins; a search wants the spot where {who} waits, as in '
                f"{who}@{min(self.place['actorPosition'])}",
            )
        if goal['boundary']:
            self.spot('boundaries', goal['boundary'], where)
        if goal['on_complete_actions']:
            check_cell(goal['on_complete_actions'], where, self.resources, ['actions'])
        script = [e for e in self.pages['ScriptElements'] if e['goal@Goals'] == goal['id']]
        need(
            script and not script[-1]['conditional_expr'],
            f'{where}: must end with something that always happens, such as "! dummy"',
        )

    def check_line(self, line, where):
        need(
            line['NPC Name'] in self.rows['Actors'] and line['addressee@Actors'] in ('', *self.rows['Actors']),
            f'{where}: speaker or addressee',
        )
        for speaker, to in GENDERS:
            here, help_ = line[IL.format(speaker, to)], line[L1.format(speaker, to)]
            need(here and help_, f'{where}: a text is missing')
            if '[' in here + help_:
                check_cell(here, where, self.resources, ['variable'])
                check_cell(help_, where, self.resources, ['variable'])
            else:
                need(not re.search('[{}]', here + help_), f'{where}: braces are left')
            for language in ('IL', 'L1_translation'):
                voice, face = (
                    line[f'{media}_{language}_spkr_{speaker}_to_addressee_{to}'] for media in ('audio', 'face_anim')
                )
                need(voice == face, f'{where}: voice and face differ')
                if voice and need(voice in self.lines, f'{where}: {voice} is not in lines.tsv'):
                    spoken, native = self.lines[voice], language != 'IL'
                    # Below what is only read, a sentence is said.
                    said = (help_ if native else here).strip().rpartition('\n')[2]
                    need(spoken['text'] == said, f'{where}: {voice} says something else')
                    need(
                        spoken['gender']
                        == (
                            speaker
                            if line['NPC Name'] == self.config['player_actor']
                            else self.rows['Actors'][line['NPC Name']]['gender']
                        ),
                        f'{where}: whose voice?',
                    )
                    need(self.name in spoken['activities'].split(','), f'{where}: {voice} is not packed with it')
                    english(said, where)

    def check_element(self, e, where):
        action = e['action_name']
        if not need(action in sheets.ACTIONS, f'{where}: no action {action}'):
            return
        need(e['goal@Goals'] in self.rows['Goals'], f'{where}: which goal?')
        need(
            e['actor@Actors'] in self.rows['Actors']
            if action in NEEDS_ACTOR
            else e['actor@Actors'] in ('', *self.rows['Actors']),
            f'{where}: actor= has to say who does it; {there_are(self.rows["Actors"])}',
        )
        place = self.rows['Goals'].get(e['goal@Goals'], {}).get('location')
        # Of a place that isn't there the goal tells.
        if e['camera_position'] and (not place or place in self.place['goalLocation']):
            self.spot('goalCameraPosition', e['camera_position'], where)
        need(e['camera_type'] in CAMERAS, f"{where}: no camera {e['camera_type']}; there are {' '.join(CAMERAS[1:])}")
        need(
            e['camera_position'] or e['camera_type'] != 'STATIONARY',
            f'{where}: a camera that is STATIONARY stands somewhere',
        )
        if e['conditional_expr']:
            check_cell(e['conditional_expr'], where, self.resources, ['variable test', 'count test'])
        if e['on_complete_actions']:
            check_cell(e['on_complete_actions'], where, self.resources, ['actions'])
        wanted = sheets.ACTIONS[action]
        for n, holds in enumerate(wanted + ['-'] * (5 - len(wanted)), 1):
            value = e[f'param{n}']
            if value and holds != '-':
                self.check_parameter(value, holds.strip('!'), f'{where}: p{n}')
            else:
                need(not value, f'{where}: {action} takes no p{n}')
                need(holds[-1] != '!', f'{where}: {action} needs p{n}, {holds[:-1]}')
        if action == 'item_pickup_trigger' and e['param1'] in self.rows['ScriptItems']:
            held = self.rows['ScriptItems'][e['param1']]['spawn_location'] in self.rows['Actors']
            need(
                held or not self.rows['Goals'][e['goal@Goals']]['location'],
                f'{where}: the player stands in a talk and can\'t walk to it; a search is a goal whose place is "-"',
            )
        if action == 'highlight':
            for n in (3, 4):
                if e[f'param{n}']:
                    # Whether taps are stopped, or else where the sign stands.
                    self.check_value(e[f'param{n}'], bool if e['param2'] == 'block' else float, f'{where}: p{n}')
        if action.startswith('input_'):
            self.check_question(e, where, action)

    def check_parameter(self, value, holds, where):
        if holds in ('line', 'lines', 'groups'):
            for id_ in filter(None, re.split(r'\|+', value)):
                need(id_ in self.rows['ScriptContent'], f'{where}: no line {id_}')
                self.used.add(id_)
        elif holds == 'item':
            self.there('ScriptItems', value, 'item', where)
            self.used.add(value)
        elif holds == 'spot':
            self.spot('actorPosition', value, where)
        elif holds == 'animation':
            self.spot('goalTriggeredAnimation', value, where)
        elif holds == 'actor':
            self.there('Actors', value, 'actor', where)
        elif holds == 'resource':
            need(
                value in self.resources and 'inventory()' in self.resources[value]['tags'],
                f'{where}: {value} is never in the bag; BAG in source/data.py names what can be',
            )
        elif holds == 'widget':
            need(value in WIDGETS, f'{where}: no button {value}; there are {" ".join(sorted(WIDGETS))}')
        elif holds == 'menu':
            need(value in MENUS, f'{where}: no menu {value}; there are {" ".join(sorted(MENUS))}')
        elif holds == 'highlight':
            need(value in HIGHLIGHTS, f'{where}: no highlight {value}; there are {" ".join(HIGHLIGHTS)}')
        elif holds != 'text':
            self.check_value(value, {'int': int, 'seconds': float, 'bool': bool}[holds], where)
            need(not value.startswith('-'), f'{where}: {value} is less than nothing')

    @staticmethod
    def check_value(value, type_, where):
        need(
            converts(value, type_) or type_ is int and kind(value) == 'variable' and value.strip('[]') in VARIABLES,
            f'{where}: {value} is {WRONG[type_]}',
        )

    def say(self, id_, speaker='male', to='male'):
        return self.rows['ScriptContent'][id_][IL.format(speaker, to)]

    def sounds(self, answer):
        """What the player's voice says; nothing without a recording."""
        for file, line in self.lines.items():
            path = f'{VOICES}/{file}.txt'
            if line['text'] == answer and line['look'].startswith('caucasian') and os.path.exists(path):
                return [row.split()[2] for row in text(path).splitlines() if 'SIL' not in row]
        return []

    def check_question(self, e, where, action):
        """Can it be solved, in one way only?"""
        cells = [[i for i in e[f'param{n}'].split('|') if i] for n in range(1, 4 if action == 'input_choice' else 5)]
        for gender in ('male', 'female'):
            say = [[self.say(i, gender, gender) for i in cell] for cell in cells]
            if action == 'input_choice':
                answers = say[1] + say[2]
                need(len({a.lower() for a in answers}) == len(answers) > 1, f'{where}: two answers are the same')
                for a, b in combinations(answers, 2):
                    wish(
                        not sound_alike(self.sounds(a), self.sounds(b)),
                        f'{where}: nobody hears surely whether it is “{a}” or “{b}”',
                    )
            elif action == 'input_wordscramble':
                need(' '.join(say[2]) == say[1][0], f'{where}: the tiles do not make the sentence')
                # A sentence may say a word twice, but what is too many would be right as well.
                twins = set(say[2]) & set(say[3])
                need(not twins, f'{where}: a word too many is one of the sentence: {" ".join(sorted(twins))}')
            else:
                groups = [g.split('|') for g in e['param3'].split('||')]
                words = [self.say(i) for g in groups for i in g] + say[3]
                need(len(groups) == len(say[1]) == len(set(say[1])), f'{where}: as many groups as names')
                need(
                    len({w.lower() for w in words}) == len(words) and 'distractors' not in say[1],
                    f'{where}: a word is there twice',
                )
        script = [x for x in self.pages['ScriptElements'] if x['goal@Goals'] == e['goal@Goals']]
        after = [*script, dict.fromkeys(e, '')][script.index(e) + 1]
        lines = [after[f'param{n}'] for n in range(2, 6) if after[f'param{n}']]
        need(
            after['action_name'] == 'prompt_correction'
            and after['on_complete_actions'] == 'rewind(1)'
            and len(lines) == (len(cells[2]) if action == 'input_choice' else 1),
            f'{where}: every wrong answer needs its correction, and the question once more',
        )
        need(
            not any(self.rows['ScriptContent'][id_]['addressee@Actors'] for id_ in lines),
            f'{where}: without an addressee a correction knows whether the player is a man or a woman',
        )


# ---- playing


# What goes on only once the player has tapped something. A system_message can be tapped away whatever is stopped.
WAITS = 'prompt prompt_correction item_pickup_trigger inventory_choice feedback'.split()


class Play:
    """Runs an adventure's script as the game does and counts the seconds of somebody who is learning."""

    def __init__(self, adventure, bag, clumsy, ran, goals=None):
        self.a, self.bag, self.clumsy, self.ran = adventure, bag, clumsy, ran
        self.variables = {
            'LAST_CORRECT_ANSWER': False,
            'LAST_INCORRECT_ANSWER_INDEX': 0,
            **{name: False for name in adventure.memory()},
        }
        # Until a script sets them they are nothing.
        self.variables.update({name: None for name, _ in adventure.set_by_scripts()})
        self.tried, self.seconds, self.questions, self.given = Counter(), 0, 0, set()
        self.is_assessment = data.ACTIVITIES[adventure.name].get('assessment')
        for goal in goals or adventure.pages['Goals']:
            self.seconds += 12
            self.script = [e for e in adventure.pages['ScriptElements'] if e['goal@Goals'] == goal['id']]
            self.variables.update(
                {'GOT_' + thing: thing in self.given or self.bag[thing] > 0 for thing in adventure.asked_for()}
            )
            # The line that stops all taps, until one lets them through.
            self.at, turns, self.blocked = 0, 0, ''
            where = adventure.where('Goals', goal['id'])
            with looked_at(where):
                while self.at < len(self.script):
                    turns += 1
                    if not need(turns < 500, f'{where}: it never ends'):
                        return
                    self.element(self.script[self.at])
            self.needs_taps()
            self.variables['DONE_' + goal['id']] = True

    def element(self, e):
        if e['conditional_expr'] and not self.true(e['conditional_expr']):
            self.at += 1
            return
        self.ran.add(e['id'])
        self.act(e)
        before, self.moved = self.at, False
        if e['on_complete_actions'] and not self.is_assessment:
            self.do(e['on_complete_actions'])
            for thing in data.BAG:
                need(
                    not self.bag[f'has_{thing}'] or self.bag[thing] or self.bag[f'{thing}_kept'],
                    f'{self.where(e)}: who plays again and leaves has lost their own {thing}',
                )
        if not self.moved:
            self.at = before + 1

    def where(self, e):
        return self.a.where('ScriptElements', e['id'])

    def needs_taps(self):
        need(
            not self.blocked,
            f'{self.blocked}: all taps are still stopped when the game waits for one; '
            '"! highlight p2=block p3=false" before it lets them through',
        )

    def hear(self, id_, pace=1.9):
        self.seconds += 1.5 + len(self.a.say(id_).split()) / pace

    def act(self, e):
        action, p = e['action_name'], [e[f'param{n}'] for n in range(1, 6)]
        if (action, p[1]) == ('highlight', 'block'):
            blocks = p[2].lower() == 'true' if p[2] else not self.blocked
            self.blocked = self.where(e) if blocks else ''
        elif (
            action in WAITS
            or action.startswith('input_')
            or (action, p[1]) == ('highlight', 'modal')
            or (action, p[2].lower()) == ('menu', 'true')
        ):
            self.needs_taps()
        if action in ('prompt', 'input_choice', 'input_wordscramble', 'input_sorting', 'inventory_choice', 'feedback'):
            self.hear(p[0])
        if action.startswith('input_'):
            wrong = len(p[2].split('|')) if action == 'input_choice' else 1
            right = not self.clumsy or self.tried[e['id']] == wrong
            if right:
                self.questions += 1
                self.hear(p[1].split('|')[0])
            else:
                if action == 'input_choice':
                    self.variables['LAST_INCORRECT_ANSWER_INDEX'] = self.tried[e['id']]
                self.tried[e['id']] += 1
            self.variables['LAST_CORRECT_ANSWER'] = right
            words = sum(
                len(self.a.say(i).split())
                for i in re.split(r'\|+', '|'.join(p[1 : 4 if action != 'input_choice' else 3]))
                if i
            )
            self.seconds += 4 + words * {'input_choice': 0.7, 'input_wordscramble': 1.2, 'input_sorting': 2.5}[action]
        elif action == 'prompt_correction':
            index = self.variables['LAST_INCORRECT_ANSWER_INDEX'] if p[0].startswith('[') else int(p[0])
            lines = [x for x in p[1:] if x]
            if need(index < len(lines), f"{self.where(e)}: no line {index}; the first one is 0"):
                self.hear(lines[index])
        elif action == 'inventory_choice':
            self.questions += 1
            self.given.add(p[2])
            need(
                self.bag[p[2]] > 0,
                f'{self.where(e)}: {p[2]} is not in the bag when it is asked for; '
                + (
                    'nothing comes there in an assessment'
                    if self.is_assessment
                    else f'"ensure {p[2]}" at the beginning of the talk puts it there'
                ),
            )
            need(
                sum(self.bag[id_] > 0 for id_, row in self.a.resources.items() if 'inventory()' in row['tags']) > 1,
                f"{self.where(e)}: nothing to choose from",
            )
            self.seconds += 8
        elif action == 'system_message':
            self.seconds += 3 + len(p[0].split()) * 0.6
        else:
            self.seconds += {
                'item_pickup_trigger': 20,
                'feedback': 6,
                'delay': float(p[0] or 0) if action == 'delay' else 0,
                'focus': 1,
                'navigate': 3,
            }.get(action, 0)

    def true(self, cell):
        value = None
        for joined, left, sign, right in clauses(cell):
            now = self.variables[left.strip('[]')] if left[0] == '[' else self.bag[left]
            if now is None:
                one = sign == '!='
            else:
                one = TEST[sign](now, right == 'true' if isinstance(now, bool) else type(now)(right))
            value = one if value is None else value and one if joined == '&&' else value or one
        return value

    def do(self, cell):
        for name, given in statements(cell):
            if name == 'grant_resources':
                for n, r in (t for g in given for t in amounts(g)):
                    self.bag[r] += abs(n)
            elif name == 'set_resource':
                self.bag[given[0]] = int(given[1])
            elif name in ('rewind', 'ffwd'):
                self.at = min(max(self.at + int(given[0]) * (-1 if name == 'rewind' else 1), 0), len(self.script) - 1)
                self.moved = True
            elif name == 'if_input_correct' and self.variables['LAST_CORRECT_ANSWER']:
                self.do(given[0])
            elif name == 'set_global':
                self.variables[given[0]] = as_variable(given[1])
            elif name == 'if_global_matches' and (self.true(given[0]) or len(given) > 2):
                self.do(given[1 if self.true(given[0]) else 2])
            elif name == 'if_resource_matches' and (self.true(given[0]) or len(given) > 2):
                self.do(given[1 if self.true(given[0]) else 2])


minutes = {}


def play(adventure):
    """A newcomer's first time, then again as somebody who remembers, with every mistake; and newcomers who begin with
    any other talk, or with the last one and have each twice."""
    ran, goals = set(), adventure.pages['Goals']
    everybody = {
        given[0]: int(given[1])
        for _, given in statements(data.CONFIG['newGameInitAction'])
        if len(given) == 2 and converts(given[1], int)
    }
    bag = Counter(everybody)
    smooth = Play(adventure, bag, False, ran)
    left = {thing: bag[thing] for thing in data.BAG}
    smooth.do(adventure.pages['Quest'][0]['on_finish_actions'])
    for memory in data.MEMORY:
        bag[memory] = 1
    for thing in data.BAG:
        # As after a second run that was left when the thing had been found again.
        bag[f'{thing}_kept'] = 0
    clumsy = Play(adventure, bag, True, ran)
    orders = [[first, *(goal for goal in goals if goal != first)] for first in goals[1:]] + [
        [goal for goal in goals[::-1] for _ in range(2)]
    ]
    for order in orders:
        strayed = Counter(everybody)
        Play(adventure, strayed, False, ran, order)
        for thing, count in left.items():
            need(
                strayed[thing] == count,
                f"{adventure.where('Goals', order[0]['id'])}: who begins with it has {strayed[thing]} {thing} in the "
                f'bag at the end, not {count}; see "unless given"',
            )
    never = [
        adventure.where('ScriptElements', e['id']) for e in adventure.pages['ScriptElements'] if e['id'] not in ran
    ]
    wish(not never, f'{", ".join(never[:5])}: never happens')
    seconds = smooth.seconds + 0.15 * (clumsy.seconds - smooth.seconds)
    minutes[adventure.name] = f'{smooth.questions:3} questions, about {seconds / 60:.0f} minutes'


# ---- lessons


def check_lesson(name, home, lines, timed, sounds, written):
    pages = sheet(name)
    steps, content, actors = (
        pages['Pronunciation'],
        {r['id']: r for r in pages['ScriptContent']},
        {r['id']: r for r in pages['Actors']},
    )
    need([s['id'] for s in steps] == [str(n) for n in range(len(steps))], f'{name}: the steps are not numbered from 0')
    need(
        all(home.rows['Config'].get(r['id']) == r for r in pages['Config'])
        and all(home.rows['Actors'].get(i) == a for i, a in actors.items()),
        f'{name} does not fit over {home.name}',
    )
    need(not set(content) & set(home.rows['ScriptContent']), f'{name}: ids of {home.name}')
    need({s['content_id'] for s in steps} == set(content), f'{name}: lines')
    for n, step in enumerate(steps):
        line, where = (
            content[step['content_id']],
            f"source/lessons.txt, line {written['ScriptContent', step['content_id']]}",
        )
        need(step['phoneme'] in ('', *sounds), f"{where}: no sound {step['phoneme']}; {there_are(sounds)}")
        need(
            not step['phoneme'] or n + 1 < len(steps) and not steps[n + 1]['phoneme'],
            f'{where}: after a new sound comes a line to say',
        )
        need(line['NPC Name'] in actors and line['addressee@Actors'] in actors, f'{where}: who?')
        words = line[IL.format('male', 'male')].split()
        said = {word.strip(',.?!').lower() for word in words}
        for word in step['highlight'].split(','):
            need(word in said, f'{where}: the line has no word "{word}"; {there_are(said)}')
        english(line[IL.format('male', 'male')], where)
        for speaker, to in GENDERS:
            voice = line[f'audio_IL_spkr_{speaker}_to_addressee_{to}']
            need(voice in lines and home.name + '_pronun' in lines[voice]['activities'], f'{where}: {voice}')
            spans = timed.get(voice, [])
            need(
                len(spans) == len(words) and all(a['start'] < a['end'] <= b['start'] for a, b in zip(spans, spans[1:])),
                f'{where}: times of {voice}',
            )


# ---- the map and everything around it


def picture(address, where, missing):
    if '#[' in address:  # one for each player
        for gender in ('female', 'male'):
            picture(re.sub(r'#\[.*\]#', gender, address), where, missing)
        return
    folder, _, name = address.partition('/')
    if address and not any(
        os.path.exists(f'{root}/{address}.{ending}')
        for root in (f'{HERE}/pictures', THEME)
        for ending in ('png', 'jpg')
    ):
        missing.setdefault((folder, drawn(name)), (where, address))


def drawn(name):
    """A picture without what tells its size, its colours and its player."""
    return re.sub('_(fe)?male$', '', name.rpartition('/')[2])


def check_pictures(missing):
    for (folder, name), (where, address) in missing.items():
        root = THEME if folder == 'icons' else f'{HERE}/pictures'
        place, _, wanted = address.rpartition('/')
        files = os.listdir(f'{root}/{place}') if os.path.isdir(f'{root}/{place}') else []
        known = there_are({drawn(file[:-4]) for file in files if file.endswith(('.png', '.jpg'))})
        if folder == 'icons':
            wish(
                False,
                f'{where}: no icon {name}; {known}; a new one is a white .png in assets/theme/icons, 96 pixels wide',
            )
            continue
        listed = {'scenes': 'SCENES', 'flags': 'BADGES'}.get(folder)
        is_new = listed and f"'{name}': " not in text('draw.py')
        wish(
            False,
            f'{where}: no picture {wanted} in assets/course/pictures/{place}; {known}; to draw it: '
            + (f'{listed} in draw.py needs a row for {name}, then: ' if is_new else '')
            + f'blender -b -P draw.py -- {folder} {name}',
        )


TABLES = {  # of data.py, by the page that is made of them
    'activities': ['ACTIVITIES'],
    'objectives': ['CHAPTERS'],
    'skill_level': ['LEVELS'],
    'languages': ['FLAGS'],
    'resources': ['COUNTED', 'BAG'],
}


def made_of(page, id_):
    """Where a row of the objectives is written."""
    for table in TABLES.get(page, ()):
        if (table, id_) in tables.LINES_OF_DATA:
            return tables.in_data(table, id_)
    return 'source/lessons.txt' if id_.endswith('_pronun') else f'objectives, {page}, {id_}'


def check_objectives(main, adventures):
    rows = {page: {r['id']: r for r in page_rows} for page, page_rows in main.items() if page != 'word_meter_data'}
    for page, page_rows in main.items():
        need(
            page == 'word_meter_data' or len(rows[page]) == len(page_rows) and all(rows[page]),
            f'objectives, {page}: an id is missing or there twice',
        )
        need(len({tuple(r) for r in page_rows}) == 1, f'objectives, {page}: not every row has the same columns')
    missing = {}
    for page, page_rows in rows.items():
        for id_, row in page_rows.items():
            for column, value in row.items():
                where = f'{made_of(page, id_)}: {column}'
                if column.endswith(('@strings', '@string')):
                    need(value in rows['strings'], f'{where} = {value}')
                elif column.endswith('@resources'):
                    need(value in rows['resources'], f'{where} = {value}')
                elif (
                    column == '@activities' or page == 'skill_level' and column in ('root_adventure', 'first_activity')
                ):
                    need(all(a in rows['activities'] for a in value.split(',') if a), f'{where} = {value}')
                elif column == 'background_color':
                    need(re.fullmatch(tables.COLOUR[0], value), f'{where} = {value}')
                elif column in (
                    'icon',
                    'bw_icon',
                    'icon_preview',
                    'bw_icon_preview',
                    'loading_image',
                    'loading_preview',
                    'disabled_icon',
                    'image',
                    'flag_url',
                    'i',
                ):
                    picture(value, made_of(page, id_), missing)
    resources = rows['resources']
    for id_, a in rows['activities'].items():
        words = [w.partition('@') for w in a['words_learned'].split('|')]
        need(len(words) == a['unique_word_count'] and all(w in rows[t] for w, _, t in words), f'{id_}: practice words')
        for column, falling in (('accuracy_mod', True), ('speed_mod', False)):
            limits = [int(n) for n in a[column].split('_')]
            need(
                limits == [0] or len(limits) == 3 and limits == sorted(set(limits), reverse=falling),
                f'{made_of("activities", id_)}: the limits of {column[:-4]} have to {"fall" if falling else "rise"}',
            )
        need(
            id_ in rows['adventure_activities']
            and f"config/{rows['adventure_activities'][id_]['json_data_sheet']}.json" in made,
            f'{id_}: no sheet',
        )
        need(
            a['module'] in ('Adventure', 'Pronunciation') and 'name_' + id_ + '_en' in rows['strings'],
            f'{id_}: module or name',
        )
    # What is open at first opens the rest.
    flags, open_ = {''}, set()
    while fresh := [a for i, a in rows['activities'].items() if i not in open_ and a['unlock_requirements'] in flags]:
        open_ |= {a['id'] for a in fresh}
        flags |= {re.search(r'grant_resources 1 (\w+)$', a['first_time_reward']).group(1) for a in fresh}
    shut = ' '.join(sorted(set(rows['activities']) - open_))
    need(not shut, f'source/data.py: nothing opens what they need: {shut}')
    on_map = {a for o in rows['objectives'].values() for a in o['@activities'].split(',')}
    need(on_map == set(adventures), 'an adventure is not on the map, or twice')
    for id_, level in rows['skill_level'].items():
        need(
            all(o in rows['objectives'] for o in level['objectives'].split(',') + [level['objectives']]),
            f'{id_}: chapters',
        )
        need(
            not level['next_skill'] or rows['skill_level'][level['next_skill']]['prev_skill'] == id_,
            f'{id_}: the next level',
        )
    check_cell(data.CONFIG['newGameInitAction'], tables.in_data('CONFIG', 'newGameInitAction'), resources, ['actions'])
    for p in main['progression']:
        need(p['id'] not in resources, f"{p['id']}: a resource has that name too, and both are saved under it")
        check_cell(p['valid_criteria'], p['id'], resources, ['count test'])
        check_cell(p['on_completion_action'], p['id'], resources, ['actions'])
    for p in main['purchasable']:
        check_cell(p['cost_soft'], f"source/data.py, {p['id']}", resources, ['amounts'])
        check_cell(p['rewards'], f"source/data.py, {p['id']}", resources, ['amounts'])
        need(len(amounts(p['cost_soft'])) == 1, f"{p['id']}: one price")
        if p['requirements']:
            check_cell(p['requirements'], f"source/data.py, {p['id']}", resources, ['count test'])
    for id_, r in resources.items():
        for offers in re.findall(r'purchasable\((.*?)\)', r['tags']):
            for offer in offers.split('|'):
                need(
                    offer in rows['purchasable'],
                    f'{made_of("resources", id_)}: no offer {offer}; {there_are(rows["purchasable"])}',
                )
    for column in zip(*data.FLAGS):
        twice = [name for name in column if column.count(name) > 1]
        need(not twice, f'{tables.in_data("FLAGS")}: two languages have {twice[:1]}')
    config = {i: r['value'] for i, r in rows['config'].items()}
    check_settings(config, lambda name: tables.in_data('CONFIG', name), COURSE_SETTINGS)
    for id_, w in rows['lexicon'].items():
        need(w['w'][0].upper() in config['lexicon_foreign_alphabet'].split(), f'lexicon, {id_}: its letter')
        need(w['ch'] == '?@?@' or json.loads(w['ch']), f'lexicon, {id_}: chart')
    for place, spots in places.items():
        for w in spots['vocab']:
            need(w in rows['vocab'] and w in rows['lexicon'], f'{tables.in_data("PLACES", place)}: no word for {w}')
        for w in spots['touchtag']:
            need(w in rows['lexicon'], f'{tables.in_data("PLACES", place)}: a tap on {w} finds no word')
        for way in spots['teleporterSource']:
            need(way in spots['teleporterDestination'], f'{tables.in_data("PLACES", place)}: {way} leads nowhere')
    level = config.get('touch_tag_tutorial_level')
    tagged = [name for name, adventure in adventures.items() if adventure.place['touchtag']]
    need(
        level in tagged,
        f'{tables.in_data("CONFIG", "touch_tag_tutorial_level")}: no adventure {level} with words on things; '
        + there_are(tagged),
    )
    picture(config.get('backgroundImage', ''), tables.in_data('CONFIG', 'backgroundImage'), missing)
    for adventure in adventures.values():
        for address in [s['media'] for s in adventure.pages['Screens']] + [
            q[c] for q in adventure.pages['Quest'] for c in ('icon', 'icon_large')
        ]:
            picture(address, tables.in_data('PLACES', adventure.config['level_name']), missing)
    check_pictures(missing)
    return rows


def check_words(main, adventures, sound):
    """Every word of a question that is answered well must count for something."""
    known = {r['word'].lower() for r in main['word_meter_data']}
    names = {a['name'].lower() for s in adventures.values() for a in s.pages['Actors']} | {
        'sam',
        'mary',
        'long',
        'longpond',
    }
    for adventure in sound:
        for e in adventure.pages['ScriptElements']:
            if e['action_name'].startswith('input_'):
                cells = (
                    [e['param1'], e['param2']]
                    if e['action_name'] != 'input_sorting'
                    else [e['param1'], e['param3'], e['param4']]
                )
                for id_ in filter(None, re.split(r'\|+', '|'.join(cells))):
                    for word in ' '.join(adventure.say(id_, g, g) for g in ('male', 'female')).lower().split():
                        word = re.sub(r"[^\w']", '', word)
                        wish(
                            word in known or not word or word.removesuffix("'s") in names,
                            f"{adventure.where('ScriptElements', e['id'])}: source/words.txt has no {word}",
                        )


def texts_asked_for():
    """The texts that screens and the game's code name."""
    for one in SCREENS:
        if one.get('type') == 'StringView' and re.fullmatch(r'\w+', one.get('variable', '')):
            yield one['variable']
        if one.get('type') == 'MicrophoneView':
            yield from (look['text'] for look in one.values() if isinstance(look, dict))
        yield from re.findall(r'\?text=(\w+)', str(one.get('name', '')))
        yield from re.findall(r'\bsheet\.strings\.(\w+)\.text', str(one.get('expression', '')))
    yield from re.findall(r'= "(\w+)";', text('../../game/core/store/text_ids.h'))


def check_texts(main):
    rows = table('mainStrings')
    codes = [d['code'] for d in json.loads(text('language_data'))]
    wish(
        rows[0] == ['id', ''] + codes and set(rows[1]) == {'text'},
        'mainStrings: a column for each language, and one without a name',
    )
    ids = [r[0] for r in rows[2:]]
    wish(
        len(set(ids)) == len(ids) and not set(ids) & {r['id'] for r in main['strings']},
        'mainStrings: an id is there twice, or in the objectives too',
    )
    for id_ in sorted(set(texts_asked_for()) - set(ids) - {r['id'] for r in main['strings']}):
        wish(False, f'source/strings.txt: no text {id_}, which the game shows')
    wish(
        all(r[1] == r[rows[0].index('en')] for r in rows[2:]),
        'mainStrings: the column without a name is not the English one',
    )
    for (n, _), texts in zip(read('strings.txt')[1:], sheets.texts_of_game()):
        where = f"source/strings.txt, line {n} ({texts['id']})"
        missing = [code for code in codes if not texts[code]]
        wish(not missing, f'{where}: {" ".join(missing)} without a text')
        wish(
            len({tuple(sorted(re.findall(r'\{\d\}', own))) for own in map(texts.get, codes) if own}) == 1,
            f'{where}: the numbers in braces differ',
        )
    wish([r['id'] for r in main['languages']] == codes, 'languages: not those of language_data')
    for d in json.loads(text('language_data')):
        wish(
            not d['customFont'] or any(f.startswith(d['customFont'] + '.') for f in os.listdir(FONTS)),
            f"no font {d['customFont']}",
        )


def source_of(english):
    """Where a text stands without its Spanish."""
    for table, row in tables.LINES_OF_DATA:
        cells = row and isinstance(getattr(data, table), dict) and getattr(data, table)[row]
        if isinstance(cells, tuple) and (english, '') in zip(cells, cells[1:]):
            return tables.in_data(table, row)
    alone = re.compile(r'(?<!\w)' + re.escape(english) + r'($| >> | -> | : |, |\|\|| \| |")')
    for name in sorted(names_in(f'{HERE}/source', '*.txt'), key=lambda name: name != 'lexicon.txt'):
        for n, line in read(name):
            if alone.search(line):
                return f'source/{name}, line {n}'
    return 'source/data.py'


def check_languages(help_):
    """Whatever a player reads in one language of their own is there in all of them."""
    for language in LANGUAGES:
        for word in sheet(f'{language}_objectives')['lexicon']:
            wish(
                not '一' <= (word['nr'] or word['nw'])[0] <= '鿿',
                f"source/languages/{language}.tsv: a third column has to tell how {word['nw']} is read",
            )
    untranslated = defaultdict(list)
    for language, missing in help_.missing.items():
        for english in missing:
            if language == 'es':
                wish(False, f'{source_of(english)}: no Spanish behind: {english}')
            else:
                untranslated[english].append(language)
    for english, languages in untranslated.items():
        wish(False, f'source/languages/: {" ".join(languages)} without a text for: {english}')
    unread = defaultdict(list)
    for language, table in help_.tables.items():
        for english, own in table.items():
            if english not in help_.read:
                unread[english].append(language)
            wish(
                not re.search('[{}]', gendered(own, True)),
                f'source/languages/{language}.tsv: braces that are no {{man/woman}}: {own}',
            )
            wish(
                language != 'fr' or not re.search('« | [?!;:»]', own),
                'source/languages/fr.tsv: a line could break before its mark, the space there wants to be U+00A0: '
                + own,
            )
    for english, languages in unread.items():
        wish(False, f'source/languages/: nobody reads in {" ".join(languages)}: {english}')


EXAMPLES = """place station_square
title Examples | Ejemplos
about Examples = Ejemplos
actor COMPANION Maya maya female bus_host
actor TOM Tom tom male cafe_host
actor AMINA Amina amina female bus_companion
item flower bench flower = flor
== talk | Talk | Habla | bus | COMPANION"""


def check_manual(resources):
    """README.md shows each action with an example, which works, and so does the script in it."""
    rows, source, is_script = set(), [(0, line) for line in EXAMPLES.split('\n')], False
    for n, line in enumerate(text('README.md').split('\n'), 1):
        if line == '```':
            is_script = not is_script
        elif is_script:
            source.append((n, line))
        if not (row := re.match(r'\| `(\w+)` \| (.*) \| (`.*`) \|$', line)) or row[1] not in sheets.ACTIONS:
            continue
        action, cells, example = row.groups()
        rows.add(action)
        holds = {f'p{i}' for i, word in enumerate(sheets.ACTIONS[action], 1) if word != '-'}
        need(set(re.findall(r'\bp\d', cells)) == holds, f'README.md, line {n}: {action} has {" ".join(sorted(holds))}')
        if 'pickup' in action:
            source.append((n, '== search | Search | Busca | - | COMPANION@bus_host'))
        source += [(n, part) for part in re.findall('`([^`]+)`', example)]
    need(rows == set(sheets.ACTIONS), f'README.md shows nothing of {" ".join(set(sheets.ACTIONS) - rows)}')
    lines = sheets.Lines()
    adventure = sheets.Adventure('examples', lines, 'README.md', [*source, (0, '! dummy')])
    columns = ('look', 'gender', 'text', 'language', 'activities')
    spoken = {name: dict(zip(columns, [*row[:4], ','.join(row[4])])) for name, row in lines.rows.items()}
    Sheet('examples', resources, spoken, adventure.written, 'README.md', adventure.sheet()).check()


def check_map():
    """Both kinds of map have a spot for each adventure. The flat one shows each chapter of a level on a path of its own,
    the near one all that the level has."""
    paths, places = map_objects('town_map', 'MapDifficultyPath'), map_objects('Landscape', 'MapAdventuresData')
    for level, *_, chapters in data.LEVELS:
        need(
            len(chapters) <= len(paths),
            f'{tables.in_data("LEVELS", level)}: {len(chapters)} chapters, and the map shows {len(paths)} of a level',
        )
        for shown, (where, room) in [*zip([[chapter] for chapter in chapters], paths), *zip([chapters], places)]:
            count = len(data.of_chapters(*shown))
            need(count <= room, f'{where}: {room} places for {count} adventures of {" and ".join(shown)}; copy one')


def map_objects(name, type_):
    """Where the places of a map stand, and how many."""
    whole, lines = parsed(f'../map/{name}.json'), text(f'../map/{name}.json').split('\n')

    def at(id_):
        n = next((n for n, line in enumerate(lines, 1) if f'"name": "{id_}"' in line), 1)
        return f'assets/map/{name}.json, line {n} ({id_})'

    spots = [spot.get('name') for one in within(whole) if one.get('name') == 'Spots' for spot in one['children']]
    for id_ in data.ACTIVITIES:
        wish(id_ in spots, f'{at("Spots")}: there is no line for {id_}; copy another one and write where it lies')
    return [
        (at(one['name']), len(one['children']))
        for one in within(whole)
        if any(part.get('type') == type_ for part in one.get('components', ()))
    ]


def check_sources():
    for name in names_in(f'{HERE}/source', '*.txt'):
        if text(f'source/{name}').startswith('sheet '):
            wish(
                name[:-4] in data.ACTIVITIES,
                f'source/{name} is no adventure yet: it has no row in ACTIVITIES, source/data.py',
            )


def check_recordings(lines):
    measured = json.loads(text(f'{VOICES}/word_timings.json'))
    silent = [
        file
        for file, line in lines.items()
        if not all(os.path.exists(f'{VOICES}/{file}.{ending}') for ending in ('ogg', 'txt'))
        # What was recorded for an earlier text has another number of words.
        or len(measured.get(file, '')) != len(line['text'].split())
    ]
    wish(
        not silent,
        f'{len(silent)} lines have no recording and stay silent; assets/sound/README.md says how they get one: '
        + ', '.join(silent),
    )


def check_spoken_words(main):
    silent = [w['id'] for w in main['lexicon'] if not os.path.exists(f"{VOICES}/../words/{w['id']}.ogg")]
    wish(not silent, f"nobody says these words in the word book; assets/sound/README.md says how: {' '.join(silent)}")


def look():
    """Looks at everything that the sources make, and gives it by path. `problems` and `gaps` say what doesn't fit."""
    tables.check()
    read_world()
    help_, written = sheets.Help(), {}
    made.update(sheets.everything(help_, written))
    check_sources()
    check_map()
    check_languages(help_)
    lines = {
        r['file']: r for r in csv.DictReader(text('lines.tsv').splitlines(), delimiter='\t', quoting=csv.QUOTE_NONE)
    }
    need(len(lines) == len(table('lines.tsv')) - 1, 'lines.tsv: a file is there twice')
    for file, line in lines.items():
        need(
            re.fullmatch('[a-z0-9_]+', file) and set(line['language'].split(',')) <= set(sheets.VOICED),
            f'lines.tsv, {file}',
        )
    check_recordings(lines)
    check_rules()

    objectives = sheet('objectives')
    resources = {r['id']: r for r in objectives['resources']}
    adventures = {name: Sheet(name, resources, lines, written[name]) for name in data.ACTIVITIES}
    sound = []
    for adventure in adventures.values():
        before = len(problems)
        adventure.check()
        if len(problems) == before:
            sound.append(adventure)
    need(
        len({q['id'] for a in adventures.values() for q in a.pages['Quest']}) == len(adventures),
        'two quests share an id',
    )
    check_objectives(objectives, adventures)
    check_words(objectives, adventures, sound)
    check_texts(objectives)
    check_spoken_words(objectives)

    sounds = dict(line.split() for line in text('arpabet_to_ipa').splitlines())
    timed = json.loads(text('audio_timings'))
    heard = {
        v
        for a in adventures.values()
        for line in a.pages['ScriptContent']
        for k, v in line.items()
        if k.startswith('audio_')
    }
    variations = json.loads(text('variations'), object_pairs_hook=members)['variations']
    for language, patches in variations['Localization'].items():
        merged = {}
        for p in patches + [
            p for test in variations['ABTests'] for segment in test['segments'] for p in segment['patches']
        ]:
            for name in p['sheetIDs']:
                merged[name] = merge(merged.get(name) or sheet(name), sheet(p['patch']), p['patch'])
        need(set(merged) >= {'objectives', *adventures}, f'{language}: not every sheet is translated')
    for p in variations['Localization']['English']:
        if p['patch'].startswith('lesson_'):
            check_lesson(p['patch'], adventures[p['sheetIDs'][0]], lines, timed, sounds, written[p['patch']])
            heard |= {
                v for line in sheet(p['patch'])['ScriptContent'] for k, v in line.items() if k.startswith('audio_')
            }
    for language in LANGUAGES:
        for name in adventures:
            heard |= {
                v
                for line in sheet(f'{language}_{name}')['ScriptContent']
                for k, v in line.items()
                if k.startswith('audio_')
            }
    need(
        set(lines) == heard - {''},
        f'lines.tsv: nobody says {sorted(set(lines) - heard)[:5]}, or missing {sorted(heard - set(lines) - {""})[:5]}',
    )

    for adventure in sound:
        play(adventure)
    return made


def on_disk(path):
    path = os.path.join(HERE, path)
    if os.path.exists(path):
        with open(path, encoding='utf-8', newline='') as f:
            return f.read()


def main():
    wanted = look()
    for name in data.ACTIVITIES:
        print(f'  {name:14} ' + minutes.get(name, 'is played through here once its script has no problems'))
    old = [path for path, new in wanted.items() if on_disk(path) != new]
    need(not old, f'older than their source, run build.py: {" ".join(old)}')
    check_manual({r['id']: r for r in sheet('objectives')['resources']})
    for problem in problems + gaps:
        print('! ' + problem)
    print(f'{len(problems + gaps)} problems')
    return bool(problems + gaps)


if __name__ == '__main__':
    sys.exit(main())
