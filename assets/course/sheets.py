"""Makes the sheets of the course from the texts in source/."""
import json
import os
import re
from dataclasses import dataclass, field

from reading import HERE, LANGUAGES, TEXTS, both, data, gendered, in_data_py, in_line, names_in, read, table_of

MEASURED = os.path.join(HERE, '..', 'sound', 'voices', 'word_timings.json')
PAIRS = {'SMAM': ('male', 'male'), 'SMAF': ('male', 'female'), 'SFAM': ('female', 'male'), 'SFAF': ('female', 'female')}
SPEECH = re.compile(r'^(?:\{([^}]*)\} )?(?:\((\w+)\) )?([A-Z]+)([:?~%$*]) (.*)$')
# What a line below a question of each kind begins with.
SIGNS = {'?': ('+', '-'), '~': ('+', 'x', '>>'), '%': ('*', 'x', '>>')}
# What else a line of a script begins with.
SCRIPT = re.compile(
    r'unless given |before |ensure |tip\b|keys: |(?:\{.+?\} )?(?:journal: |(?:\(\w+\) )?(?:! \w|[A-Z]+[:?~%$*] ))'
)
# What can depend on a condition and have consequences.
SAYS_OR_DOES = re.compile(r'(?:\{.+?\} )?(?:\(\w+\) )?(?:! |[A-Z]+: )')
GRANTED = re.compile(r'grant_resources\(1\*(\w+)\)')
RIGHT_PAYS = 'if_input_correct(grant_resources(1*SOFT))'
TO_THE_END = 'ffwd(99)'  # to the goal's last element, however many there are
WRONG = '[LAST_CORRECT_ANSWER]==false'
NO_BLANK = re.compile('[\t\xa0]')
PLAIN_BLANKS = 'there is a tab or a hard space where a blank belongs'
ONCE = ('place', 'title', *TEXTS, 'keys', 'start')
ACTIONS_OF_GAME = os.path.join(HERE, '..', '..', 'game', 'adventure', 'actions')
VOICED = ('en', 'es')  # help is spoken in these; whoever reads another one hears the English


def read_actions():
    """What the five cells of each action hold, a word each, as the game's own table says it. Behind what must be there
    stands "!"."""
    sources = {}
    for name in names_in(ACTIONS_OF_GAME, '**/*.*'):
        with open(os.path.join(ACTIONS_OF_GAME, name), encoding='utf-8') as f:
            sources[os.path.basename(name)] = f.read()
    keys = {}
    for source in sources.values():
        for part in re.split(r'\nclass ', source)[1:]:
            if key := re.search(r'ActionKey = "(\w+)"', part):
                keys[re.match(r'\w+', part)[0]] = key[1]
    rows = re.findall(r'Row<(\w+)>\(\s*"([^"]*)"', sources['script_action_factory.cpp'])
    return {keys[action]: cells.split() for action, cells in rows}


def slug(text, length=48):
    text = re.sub(r'[^a-z0-9]+', '_', text.lower().replace("'", '').replace('é', 'e')).strip('_')
    return text if len(text) <= length else text[:length].rsplit('_', 1)[0]


ACTIONS = read_actions()


class Help:
    """What players read in their own language. Spanish stands beside the English in the texts; each other language has
    a table, by the English. A third column tells how a word is read whose signs don't say under which letter it
    stands."""

    def __init__(self):
        rows = {
            code: table_of(f'languages/{code}.tsv', '\t', 1, 3)[1:] for code in LANGUAGES if code not in ('en', 'es')
        }
        self.tables = {code: {row[0]: ''.join(row[1:2]) for row in table} for code, table in rows.items()}
        self.readings = {
            own: reading for table in rows.values() for _, own, reading in (row for row in table if len(row) > 2)
        }
        self.read, self.missing = set(), {code: [] for code in LANGUAGES}

    def read_as(self, word):
        """Where a word's own signs don't say it; Katakana stand among Hiragana."""
        if 'ァ' <= word[0] <= 'ヶ':
            return ''.join(chr(ord(c) - 0x60) if 'ァ' <= c <= 'ヶ' else c for c in word)
        return self.readings.get(word, '')

    def __call__(self, language, english, spanish):
        self.read.add(english)
        text = english if language == 'en' else spanish if language == 'es' else self.tables[language].get(english)
        if not text and english not in self.missing[language]:
            self.missing[language].append(english)
        return text or english


class Lines:
    """Every line that is spoken, once for each voice."""

    def __init__(self):
        self.rows, self.names = {}, {}

    def add(self, look, gender, text, activity, language='en', end='', helps_in=''):
        """`helps_in` is another language among whose help it is looked for."""
        key = (look, language, text)
        if key not in self.names:
            base, n = f'{look}_{slug(text)}{end}', 1
            name = base
            while name in self.rows:
                n += 1
                name = f'{base}_{n}'
            self.names[key] = name
            self.rows[name] = [look, gender, text, [language], []]
        name = self.names[key]
        if helps_in and helps_in not in self.rows[name][3]:
            self.rows[name][3].append(helps_in)
        if activity not in self.rows[name][4]:
            self.rows[name][4].append(activity)
        return name


class Content:
    """The lines of one sheet, with all columns; and what a patch has to change for each native language."""

    def __init__(self, activity, actors, lines):
        self.activity, self.actors, self.lines = activity, actors, lines
        self.rows, self.ids, self.helps = {}, {}, {}
        # What the player is to say to a question, where no answer shows it.
        self.wanted = {}
        # The sentence that ends a text in any language, and is all that is heard of it.
        self.said = {}
        # By page and id, the line that a row comes from; and the one that is being read.
        self.written, self.at = {}, 0

    def is_known(self, speaker):
        assert speaker in self.actors, f'nobody is called {speaker}; there are {" ".join(self.actors)}'

    def voices(self, speaker, text):
        """For each pair of genders the recording of a line."""
        self.is_known(speaker)
        if speaker == 'PLAYER':
            names = {
                g: self.lines.add(f'caucasian_{g}1', g, gendered(text, g == 'male'), self.activity)
                for g in ('male', 'female')
            }
            return {p: names[s] for p, (s, _) in PAIRS.items()}
        actor = self.actors[speaker]
        names = {
            g: self.lines.add(actor['appearance'], actor['gender'], gendered(text, g == 'male'), self.activity)
            for g in ('male', 'female')
        }
        return {p: names[a] for p, (_, a) in PAIRS.items()}

    def add(
        self,
        speaker,
        english,
        spanish='',
        to='',
        silent=False,
        instructions=False,
        id_=None,
        helps=True,
        beside=False,
        said=None,
        wanted=None,
    ):
        """`helps` says that the player can read it in the own language too, `beside` that both stand on one page.
        `said` is a sentence of the course's language below it, and all that is heard; '' where the game writes one."""
        assert english, 'a text is missing'
        key = (speaker, english, spanish, to, instructions, id_, said, wanted)
        if key in self.ids:
            name = self.ids[key]
        else:
            base = id_ or f"{'tip' if instructions else speaker.lower()}_{slug(english, 40)}"
            name, n = base, 1
            # The game doesn't tell tile_The from tile_the.
            while name.lower() in map(str.lower, self.rows):
                n += 1
                name = f'{base}_{n}'
            self.ids[key] = name
            self.written['ScriptContent', name] = self.at
            self.said[name], self.wanted[name] = said, wanted
            self.rows[name] = self.row(name, speaker, english, to, silent, instructions)
        if helps:
            self.helps[name] = speaker, english, spanish, to, instructions and not silent, beside
        return name

    def row(self, name, speaker, english, to, silent, instructions):
        row = {'id': name, 'NPC Name': speaker, 'addressee@Actors': to}
        heard = self.said[name] or english
        english = self.whole(name, english)
        voice = {} if silent else self.voices(speaker, heard)
        for p, who in PAIRS.items():
            row[f'text_IL_spkr_{who[0]}_to_addressee_{who[1]}'] = gendered(english, self.of_man(speaker, to, who))
        for media in ('audio', 'face_anim'):
            for p, who in PAIRS.items():
                row[f'{media}_IL_spkr_{who[0]}_to_addressee_{who[1]}'] = voice.get(p, '')
        row.update(self.translated(speaker, english, to))
        row.update(self.spoken(speaker, heard, 'en') if instructions and not silent else self.spoken())
        return {**row, 'is_punctuation_only': 'false', 'is_instructions': 'true' if instructions else 'false'}

    def whole(self, name, text):
        return text if self.said[name] is None else f'{text}\n{self.said[name]}'

    @staticmethod
    def of_man(speaker, to, who):
        """Is it the form for a man? The player decides, who speaks or is spoken to."""
        return who[0 if speaker == 'PLAYER' and to != 'PLAYER' else 1] == 'male'

    def translated(self, speaker, text, to):
        return {
            f'text_L1_translation_spkr_{who[0]}_to_addressee_{who[1]}': gendered(text, self.of_man(speaker, to, who))
            for who in PAIRS.values()
        }

    def spoken(self, speaker='', text='', language='', helps_in=''):
        """What is heard of a text in the player's language."""
        actor = self.actors.get(speaker)
        voice = {
            g: actor
            and self.lines.add(
                actor['appearance'],
                actor['gender'],
                gendered(text, g == 'male'),
                self.activity,
                language,
                '' if language == 'en' else '_' + language,
                helps_in,
            )
            for g in ('male', 'female')
        }
        return {
            f'{media}_L1_translation_spkr_{who[0]}_to_addressee_{who[1]}': voice[who[1]] or ''
            for media in ('audio', 'face_anim')
            for who in PAIRS.values()
        }

    def native(self, language, help_):
        """The patch of a language."""
        patch = []
        for name, (speaker, english, spanish, to, is_spoken, beside) in self.helps.items():
            text = help_(language, english, spanish)
            voice = (text, language) if language in VOICED else (english, 'en')
            if self.said[name]:
                voice = self.said[name], 'en', language if language in VOICED else ''
            if self.wanted[name] and language != 'en':
                text = f'{text} – {help_(language, *self.wanted[name])}'
            text = self.whole(name, text)
            if beside and text != english:
                text = f'{english}\n\n{text}'
            patch.append(
                {
                    'id': name,
                    **self.translated(speaker, text, to),
                    **(self.spoken(speaker, *voice) if is_spoken else {}),
                }
            )
        return patch


CELL = re.compile(r'([\w@]+)=("[^"]*"|\S*)')


def fill(row, text):
    """Sets cells of a row, column=value. A column needs neither what is behind its @ nor more than p1 for param1; one
    that is there for each pair of genders is set for all of them."""
    rest = CELL.sub('', text).strip()
    assert not rest, f'{rest} is no column=value; a value with blanks stands between quotes, "like this"'
    for name, value in CELL.findall(text):
        columns = [
            column
            for column in row
            if name in (column, column.partition('@')[0], column.replace('param', 'p'))
            or column.startswith(name + '_')
            and '_spkr_' in column
        ]
        assert columns, f'no column {name}; there are {" ".join(row)}'
        value = value.strip('"')
        for column in columns:
            if isinstance(row[column], bool):
                assert value.lower() in ('true', 'false'), f'{name} is true or false, not {value}'
                row[column] = value.lower() == 'true'
            else:
                row[column] = value


def in_bag(thing):
    assert thing in data.BAG, f'no thing {thing}; BAG in source/data.py has {" ".join(data.BAG)}'
    return thing


@dataclass
class Question:
    """What is asked, until its answers have been read."""

    kind: str
    actor: str
    view: str
    text: str
    at: tuple
    answers: list = field(default_factory=list)
    cells: list = field(default_factory=list)

    def read(self, sign, text):
        """A line below the question, in its parts."""
        signs = SIGNS[self.kind]
        assert sign in signs, f'a line below {self.actor}{self.kind} begins with {" or ".join(signs)}'
        if sign == '-':
            said, *reply = text.split(' >> ')
            assert len(reply) == 1, 'behind each wrong answer: >> <what is said to it>'
            parts = both(said), both(reply[0])
        elif sign == '*':
            name, colon, words = text.partition(' : ')
            assert colon, '* <name> = <Spanish> : <word> = <Spanish>, …'
            parts = both(name), [both(word) for word in words.split(', ')]
        elif sign == 'x' and self.kind == '~':
            assert '=' not in text, 'the words that are too many stand here without their Spanish'
            parts = text.split()
        else:
            parts = [both(word) for word in text.split(', ')] if sign == 'x' else both(text)
        self.answers.append((sign, parts))

    def of(self, sign):
        return [parts for other, parts in self.answers if other == sign]


class Adventure:
    def __init__(self, name, lines, file='', source=()):
        self.name, self.place, self.title, self.location = name, '', ('', ''), ''
        self.goals, self.elements, self.items, self.ambient, self.labels, self.more_rows = [], [], [], [], [], []
        self.actors, self.names, self.thing_names, self.texts = {}, {}, {}, {}
        # What the player has for good once the adventure is over.
        self.keeps = []
        # The question whose answers are being read, what is asked for next, and a condition for all that follows.
        self.open, self.asked_next, self.unless = None, [], ''
        # The row that was made last; `row` adds to it.
        self.made = None
        self.file, self.source = file or f'source/{name}.txt', source or read(name + '.txt')
        asked = [
            speech[5].split(' >> ') for _, line in self.source if (speech := SPEECH.match(line)) and speech[4] == '$'
        ]
        self.given = [parts[2] for parts in asked if len(parts) > 2]  # what people ask for
        self.found = [thing for _, line in self.source for thing in GRANTED.findall(line) if thing in data.BAG]
        self.talks = [line[3:].split('|')[0].strip() for _, line in self.source if line.startswith('== ')]
        self.content = Content(name, self.actors, lines)
        self.written = self.content.written
        self.parse()

    def parse(self):
        self.person('PLAYER', 'You', 'caucasian_male1', 'male', 'player_start')
        self.actors['PLAYER']['appearance_alternative'] = 'caucasian_female1'
        for n, line in self.source:
            self.content.at = n
            with in_line(self.file, n, line):
                assert not NO_BLANK.search(line), PLAIN_BLANKS
                if self.goals or line.startswith('== '):
                    self.line(line)
                else:
                    word, _, rest = line.partition(' ')
                    self.head(word, rest.strip())
        self.end_goal()

    # ---- what comes before the goals
    def head(self, word, rest):
        if word in ONCE:
            self.note('head', word)
        if word == 'place':
            self.place = rest
        elif word == 'title':
            self.title = tuple(both(rest, ' | '))
        elif word == 'time':
            self.note('Labels', rest)
            self.labels.append({'id': rest, 'translation': 'true'})
        elif word in (*TEXTS, 'keys'):
            self.texts[word] = both(rest)
        elif word == 'start':
            self.actors['PLAYER']['position'] = rest
            self.written['Actors', 'PLAYER'] = self.content.at
        elif word == 'keeps':
            self.keeps.append(in_bag(rest))
        elif word == 'actor':
            parts = rest.split()
            is_whole = len(parts) == 5 and parts[3] in ('male', 'female')
            assert is_whole, 'actor <id> <name> <look> <male or female> <spot>'
            assert re.fullmatch('[A-Z]+', parts[0]), f'an id has only the letters A to Z, as TOM has, not {parts[0]}'
            self.person(*parts)
        elif word == 'item':
            parts = rest.split(' ', 2)
            assert len(parts) == 3, 'item <id> <spot, or who holds it> <English> = <Spanish>'
            self.item(*parts[:2], *both(parts[2]))
        elif word == 'ambient':
            parts = rest.split()
            assert len(parts) == 3, 'ambient <animation> <who> <spot>'
            self.ambience(*parts)
        elif word == 'row':
            self.row(rest)
        else:
            others = ' '.join((*ONCE, 'time', 'keeps', 'actor', 'item', 'ambient', 'row'))
            assert word == 'sheet', f'before the first goal, which begins with "== ", stand {others}, not {word}'

    def note(self, page, id_):
        """Where a row comes from. The game finds it by its id, whatever the case."""
        for (other_page, other), n in self.written.items():
            is_same = (other_page, other.lower()) == (page, id_.lower())
            assert not is_same, f'{id_} is there already' + (f', in line {n}' if n else '')
        self.written[page, id_] = self.content.at

    def person(self, id_, shown, look, gender, spot):
        self.note('Actors', id_)
        self.actors[id_] = self.made = dict(
            id=id_,
            position=spot,
            name=shown,
            gender=gender,
            appearance=look,
            appearance_alternative='',
            save3DPosition=False,
        )

    def item(self, thing, spot, english, spanish):
        self.note('ScriptItems', thing)
        self.made = {
            'id': thing,
            'item_label': english,
            'spawn_location': spot,
            'animation_name': '',
            'pack_url': 'things/' + thing.removesuffix('_held'),
            'text_IL': english,
            'audio_IL': '',
            'text_L1': english,
            'audio_L1': '',
        }
        self.items.append(self.made)
        self.thing_names[thing] = english, spanish

    def ambience(self, animation, actor, spot):
        id_ = f'ambient_{animation}'
        if any(row['id'] == id_ for row in self.ambient):
            id_ += '_' + actor.lower()
        self.made = {
            'id': id_,
            'goal@Goals': '',
            'animation': animation,
            'actor@Actors': actor,
            'conditional_expr': '',
            'on_loop_actions': '',
            'animate_location': spot,
            'next_anim': '',
        }
        self.ambient.append(self.made)
        self.written['AmbientAnimations', id_] = self.content.at

    # ---- goals and elements
    def goal(self, line):
        self.end_goal()
        parts = [p.strip() for p in line[3:].split('|')]
        is_whole = len(parts) in (5, 6) and re.fullmatch(r'\w+', parts[0]) and parts[1] and parts[3] and parts[4]
        assert is_whole, '== id | English | Spanish | place | who is there | barrier that opens'
        id_, english, spanish, place, cast, boundary = (parts + [''])[:6]
        self.note('Goals', id_)
        who = []
        at = lambda p, spot='': p.replace('@', '(') + ')' if '@' in p else f'{p}({spot})' if spot else p
        if place == '-':
            who = [at(p) for p in cast.split()]
            who.append(f"PLAYER({cast.split('@')[1].split('_')[0]}_player)" if '@' in cast else 'PLAYER')
        else:
            host, *others = cast.split()
            who = [f'PLAYER({place}_player)', f'{host}({place}_host)'] + [at(o, place + '_companion') for o in others]
        self.location = place
        self.made = {
            'id': id_,
            'name_foreign': english,
            'name_native': english,
            'location': '' if place == '-' else place,
            'cast@Actors': ','.join(who),
            'on_complete_actions': '',
            'on_complete_disable': 'false',
            'on_complete_next_goal': '',
            'boundary': boundary,
        }
        self.goals.append(self.made)
        self.names[id_] = english, spanish
        if len(self.goals) > 1:
            self.goals[-2]['on_complete_next_goal'] = id_
        # Who played it before has their own in the bag, also after a run that was left once the found one was there.
        for thing in self.keeps:
            self.element('dummy', done=f'if_resource_matches(has_{thing}>=1&&{thing}<1,set_resource({thing}_kept,1))')
        self.made = self.goals[-1]

    def end_goal(self):
        self.close()
        self.unless = ''
        if self.goals and any(
            e['on_complete_actions'] == TO_THE_END for e in self.elements if e['goal@Goals'] == self.goals[-1]['id']
        ):
            self.element('dummy')

    def element(self, action, *params, actor='', condition='', done='', view='', quiet=False):
        condition = condition or self.unless
        goal = self.goals[-1]['id']
        n = sum(e['goal@Goals'] == goal for e in self.elements) + 1
        params = [str(p) for p in params] + [''] * (5 - len(params))
        self.made = {
            'id': f'{goal}_{n}',
            'goal@Goals': goal,
            'camera_position': view,
            'camera_type': 'STATIONARY' if view else '',
            'actor@Actors': actor,
            'action_name': action,
            'conditional_expr': condition,
            **{f'param{i + 1}': p for i, p in enumerate(params)},
            'on_complete_actions': done,
            'disable_speakup': quiet,
        }
        self.elements.append(self.made)
        self.written['ScriptElements', self.made['id']] = self.content.at

    def companion_says(self, line, condition, done=''):
        self.element(
            'prompt',
            self.content.add('COMPANION', *line, to='PLAYER'),
            actor='COMPANION',
            condition=condition,
            done=done,
        )

    def correction(self, actor, view, texts, sentence=''):
        """Says what was wrong, then turns the page back to the question. How a sentence goes is read in the own
        language, and the right one is heard. In an assessment the game writes what was right below it, and goes on."""
        said = '' if data.ACTIVITIES.get(self.name, {}).get('assessment') else sentence or None
        ids = [self.content.add(actor, *t, instructions=bool(sentence), said=said) for t in texts]
        self.element(
            'prompt_correction',
            '[LAST_INCORRECT_ANSWER_INDEX]' if len(ids) > 1 else 0,
            *ids,
            actor=actor,
            condition=WRONG,
            view=view,
            done='rewind(1)',
        )

    def action(self, name, cells, condition, view, done):
        """Any action, with the cells that it gets. A text for a line's cell becomes a line."""
        assert name in ACTIONS, f'no action {name}; there are {" ".join(ACTIONS)}'
        self.element(name, condition=condition, view=view, done=done)
        row = self.made
        fill(row, cells)
        for n, holds in enumerate(ACTIONS[name], 1):
            value = row[f'param{n}']
            assert value or not holds.endswith('!'), f'{name} needs p{n}, {holds[:-1]}'
            if holds.strip('!') == 'line' and ' ' in value:
                speaker = row['actor@Actors']
                # Who acts says it aloud. What to do, and what stands on the screen, is read in the own language.
                is_help = not speaker or n == 5 and name != 'prompt_correction'
                row[f'param{n}'] = self.content.add(
                    speaker or 'COMPANION', *both(value), to='PLAYER', silent=is_help, instructions=is_help
                )

    def row(self, text):
        """What the other lines can't say: further cells of the row above, or a row of another page."""
        page, _, cells = text.partition(' ')
        if '=' not in page:
            self.more_rows.append((self.content.at, page, cells))
        elif self.open:
            self.open.cells.append(text)
        else:
            assert self.made, 'there is no row above'
            fill(self.made, text)

    def passing(self, thing):
        """What the player finds or hands over, and no longer has when the adventure is over."""
        is_own = re.search(rf'set_resource\({thing},[1-9]', data.CONFIG['newGameInitAction'])
        assert (
            thing in self.keeps or not is_own
        ), f'everybody has their own {thing} from the start; "keeps {thing}", before the first goal, leaves it to them'
        return thing

    def asked_for(self, thing, found=()):
        wanted = dict.fromkeys([*self.given, *found])
        assert thing in wanted, f'nobody asks for {thing}; they ask for {" ".join(wanted) or "nothing"}'
        return thing

    def is_played(self, goal):
        assert goal in self.talks, f'no goal {goal}; there are {" ".join(self.talks)}'
        return f'[DONE_{goal}]==true'

    def line(self, line):
        if line.startswith('== '):
            return self.goal(line)
        if line.startswith('row '):
            return self.row(line[4:])
        if answer := re.match(r'(\+|-|\*|>>|x(?= ))(.*)', line):
            assert self.open, 'an answer without a question'
            assert answer[2][:1] == ' ', f'behind "{answer[1]}" stands a blank'
            return self.open.read(answer[1], answer[2][1:])
        assert SCRIPT.match(line), 'this is no line of a script, as TOM: Hello! = ¡Hola! would be'
        self.close()
        text, _, done = line.partition(' -> ')
        assert not done or SAYS_OR_DOES.match(text), '" -> " stands behind what is said, TOM: …, or an action, ! …'
        for thing in GRANTED.findall(done):
            self.passing(thing)
        for thing in self.keeps:
            # One of them is in the bag, however often it is found.
            found = f'grant_resources(1*{thing})'
            done = done.replace(found, f'set_resource({thing}_kept,0);set_resource({thing},0);{found}')
        if text.startswith('unless given '):
            thing = self.asked_for(text[13:], self.found)
            self.companion_says(
                data.AGAIN, f'[GOT_{thing}]==true' if thing in self.given else f'{thing}>=1', TO_THE_END
            )
            if thing in self.given:
                # Who leaves a search may get the thing elsewhere before they go on with it.
                self.unless = f'[GOT_{thing}]==false'
            return
        if text.startswith('before '):
            later = '||'.join(self.is_played(goal) for goal in text.split()[1:])
            return self.companion_says(data.BACK, f"{later}&&[DONE_{self.goals[-1]['id']}]==false")
        if text.startswith('ensure '):
            for held in (row['id'] for row in self.items if row['id'].endswith('_held')):
                if held.removesuffix('_held') in text.split()[1:]:
                    # On a second time it lies in the bag again, not in two places.
                    self.element(
                        'item_pickup_trigger', held, 'false', 'true', condition=f"[DONE_{self.goals[-1]['id']}]==true"
                    )
            self.asked_next = [self.asked_for(thing) for thing in text.split()[1:]]
            return self.companion_says(data.LOOK, '||'.join(f'[GOT_{thing}]==false' for thing in self.asked_next))
        if text.startswith('keys: '):
            assert self.made.get('param1', '').startswith('tip_'), 'keys: stands below a tip'
            self.made['param2'] = self.content.add('COMPANION', *both(text[6:]), to='PLAYER', instructions=True)
            return
        if text.startswith('tip'):
            tip = re.match(r'tip ?(\w*): (.*)', text)
            assert tip, 'tip: <English> = <Spanish>'
            once = tip[1]
            id_ = self.content.add('COMPANION', *both(tip[2]), to='PLAYER', instructions=True)
            return self.element(
                'prompt',
                id_,
                actor='COMPANION',
                condition=f"{once or 'tips_seen'}<1",
                done=f'set_resource({once},1)' if once else '',
            )
        if journal := re.match(r'(?:\{(.+?)\} )?journal: (.*)', text):
            english, spanish = both(journal[2])
            id_ = self.content.add(
                'PLAYER', english, spanish, to='PLAYER', silent=True, instructions=True, id_='journal', beside=True
            )
            # Written over the last picture.
            return self.element(
                'system_message',
                english,
                id_,
                'false',
                condition=journal[1] or '',
                view=self.elements[-1]['camera_position'],
                done='set_resource(tips_seen,1)',
            )
        if other := re.match(r'(?:\{(.+?)\} )?(?:\((\w+)\) )?! (\w+) ?(.*)', text):
            condition, view, name, cells = other.groups()
            return self.action(name, cells, condition, self.camera(view), done)
        speech = SPEECH.match(text)
        assert speech, 'a text is missing'
        condition, view, actor, kind, text = speech.groups()
        self.content.is_known(actor)
        view = self.camera(view)
        assert kind == ':' or not condition, 'a condition stands before what is said, TOM: …, or an action, ! …'
        assert kind not in '$*' or not view, f'({view}) stands before what is said, TOM: …, or other questions'
        if kind == ':':
            id_ = self.content.add(actor, *both(text), to='PLAYER')
            self.element('prompt', id_, actor=actor, condition=condition or '', view=view, done=done)
        elif kind == '$':
            parts = text.split(' >> ')
            assert len(parts) == 3, 'TOM$ <what he asks for> >> <what he says to another thing> >> <the thing>'
            ask, wrong, item = *parts[:2], self.passing(in_bag(parts[2]))
            # Not before: who leaves the talk earlier still has to find it.
            ready = [f'if_resource_matches({thing}<1,set_resource({thing},1))' for thing in self.asked_next]
            self.asked_next = []
            if item in self.keeps:
                ready.append(f'set_resource({item}_kept,0)')
            if ready:
                self.element('dummy', done=';'.join(ready))
            self.element(
                'inventory_choice',
                self.content.add(actor, *both(ask), to='PLAYER'),
                self.content.add(actor, *both(wrong), to='PLAYER'),
                item,
                1,
                actor=actor,
                done=('' if item in self.keeps else f'set_resource({item},0);') + 'grant_resources(1*SOFT)',
            )
        elif kind == '*':
            id_ = self.content.add(actor, *both(text), to='PLAYER')
            self.element('feedback', id_, '', '', '', self.how('rate'), actor=actor, quiet=True)
        else:
            self.open = Question(kind, actor, view, text, (self.content.at, line))

    def camera(self, view):
        return f'{self.location}_{view}' if view else ''

    def how(self, kind):
        return self.content.add(
            'COMPANION', *data.HOW[kind], to='PLAYER', silent=True, instructions=True, id_='how_to_' + kind
        )

    def close(self):
        """A question ends where the next thing begins."""
        if not self.open:
            return
        asked, self.open = self.open, None
        now, self.content.at = self.content.at, asked.at[0]
        with in_line(self.file, *asked.at):
            self.ask(asked)
        self.content.at = now

    def ask(self, asked):
        kind, actor, of = asked.kind, asked.actor, asked.of
        replies = of('>>')
        sentence = next(iter(of('+')), None) if kind == '~' else None
        question = self.content.add(actor, *both(asked.text), to='PLAYER', wanted=sentence)
        if kind == '?':
            right, wrong = of('+'), of('-')
            assert len(right) == 1 and 1 <= len(wrong) <= 3, 'one right answer, and one to three wrong ones'
            # What was said rightly can be read in the own language afterwards.
            answers = [self.content.add('PLAYER', *right[0], to=actor)]
            answers += [self.content.add('PLAYER', *said, to=actor, helps=False) for said, _ in wrong]
            cells = answers[0], '|'.join(answers[1:]), 'true', self.how('choose')
            replies = [reply for _, reply in wrong]
        elif kind == '~':
            assert len(of('+')) == 1, 'one sentence: + <English> = <Spanish>'
            tiles = [self.tile(w) for w in sentence[0].split()]
            others = [self.tile(w) for words in of('x') for w in words]
            cells = (
                self.content.add('PLAYER', *sentence, to=actor),
                '|'.join(tiles),
                '|'.join(others),
                self.how('order_but_one' if len(others) == 1 else 'order'),
            )
        else:
            names, groups = [], []
            for name, words in of('*'):
                names.append(self.word(*name))
                groups.append('|'.join(self.word(*w) for w in words))
            assert names, 'what is sorted is missing: * <name> = <Spanish> : <word> = <Spanish>, …'
            extra = [self.word(*w) for words in of('x') for w in words]
            cells = '|'.join(names), '||'.join(groups), '|'.join(extra), self.how('sort')
        assert len(replies) == 1 or kind == '?', 'one line says what is wrong: >> <English> = <Spanish>'
        action = {'?': 'input_choice', '~': 'input_wordscramble', '%': 'input_sorting'}[kind]
        self.element(action, question, *cells, actor=actor, done=RIGHT_PAYS, quiet=kind == '%')
        for more in asked.cells:
            fill(self.made, more)
        self.correction(actor, asked.view, replies, sentence[0] if kind == '~' else '')

    def tile(self, word):
        id_ = 'tile_' + re.sub(r'[^A-Za-z]', '', word) + {'.': '_stop', ',': '_comma', '?': '_ask'}.get(word[-1], '')
        return self.content.add('PLAYER', word, silent=True, id_=id_, helps=False)

    def word(self, english, spanish):
        return self.content.add('PLAYER', english, spanish, silent=True, id_='word_' + slug(english))

    # ---- the sheets
    def sheet(self):
        place = data.PLACES[self.place]
        config = {
            'first_goal': self.goals[0]['id'],
            'companion_actor': 'COMPANION',
            'player_actor': 'PLAYER',
            **{f'skybox_{s}': f'sky/{s}' for s in ('pos_z', 'neg_z', 'pos_x', 'neg_x', 'pos_y', 'neg_y')},
            'level_name': self.place,
            'level_url': 'levels/' + self.place,
            'hint_count': '10',
            'intro_text': self.texts['about'][0],
            'save_enabled': 'true',
            'dev_mode_enabled': 'false',
            'free_navigation_enabled': 'true',
            'ambient_audio_fade_time': '1.5',
            'ducked_ambient_volume': '0.2',
            'loading_ambient_volume': '0.1',
            'avatar_url': 'avatars',
            'avatar_walk_speed': '1.4',
            'avatar_run_speed': '3.5',
            'avatar_run_distance': '5',
            'player_spawn_location': 'player_start',
            'player_appearance_male': 'caucasian_male1',
            'player_appearance_female': 'caucasian_female1',
            'goal_engage_distance': '1',
            'goal_engage_time_limit': '5',
            'goal_engage_actor_teleport_distance': '20',
            'goal_reposition_follower_distance': '2',
            'goal_engage_time_limit': '1',
            'system_name': 'Orvalis',
            'questMode': 'AUTO',
            'use_native_goals': 'true',
            'audio_url_prefix': 'assets/media/voice/en/adventure',
            'face_anim_url_prefix': 'assets/media/animation/en/adventure/',
            'audio_url_prefix_native': 'assets/media/voice/en/adventure',
            'reward_popup_timeout_normal': '-1',
            'reward_popup_timeout_tutorial': '-1',
            'vocab_label_max_distance': '14',
            'vocab_label_inside_object_distance': '0.25',
        }
        # Things belong to their adventure, which may be played again.
        finish = [
            'grant_resources(10*SOFT)',
            *(f'set_resource({thing},0)' for thing in dict.fromkeys(self.given + self.found)),
            *(f'set_resource({thing}_kept,1);set_resource(has_{thing},1)' for thing in self.keeps),
        ]
        quest = {
            'id': 'quest_' + self.name,
            'title_foreign': self.title[0],
            'title_native': self.title[0],
            'use_native_title': False,
            'description': self.texts['about'][0],
            'next_quest@quest': '',
            'on_finish_actions': ';'.join(finish),
            'icon': place['icon'],
            'icon_large': place['icon'],
        }
        for row in self.ambient:
            row['goal@Goals'] = row['goal@Goals'] or self.goals[0]['id']
        pages = {
            'Config': [{'id': k, 'value': v} for k, v in config.items()],
            'Actors': list(self.actors.values()),
            'Labels': [{'id': f'{self.name}_place', 'translation': place['name']}, *self.labels],
            'Screens': [{'id': 'intro', 'media': place['picture']}],
            'Goals': self.goals,
            'Quest': [quest],
            'ScriptElements': self.elements,
            'ScriptContent': list(self.content.rows.values()),
            'ScriptItems': self.items,
            'AmbientAnimations': self.ambient,
        }
        for n, page, cells in self.more_rows:
            with in_line(self.file, n, f'row {page} {cells}'):
                self.written.setdefault((page, self.add_row(pages, page, cells)), n)
        return pages

    @staticmethod
    def add_row(pages, page, cells):
        """Another row of a page, or other cells of the one with this id."""
        assert page in pages, f'no page {page}; there are {" ".join(pages)}'
        id_ = dict(CELL.findall(cells)).get('id')
        assert id_, 'a row needs its id=…'
        rows = pages[page]
        row = next((row for row in rows if row['id'] == id_), None)
        if not row:
            assert rows, f'{page} is empty'
            row = {column: False if isinstance(cell, bool) else '' for column, cell in rows[0].items()}
            rows.append(row)
        fill(row, cells)
        return id_

    def native(self, language, help_):
        """The patch that puts everything the player reads for help into one language."""
        voice = language if language in VOICED else 'en'
        return {
            'Config': [{'id': 'audio_url_prefix_native', 'value': f'assets/media/voice/{voice}/adventure'}],
            'Goals': [{'id': g, 'name_native': help_(language, *names)} for g, names in self.names.items()],
            'Quest': [
                {
                    'id': 'quest_' + self.name,
                    'title_native': help_(language, *self.title),
                    'use_native_title': language != 'en',
                }
            ],
            'ScriptContent': self.content.native(language, help_),
            'ScriptItems': [{'id': id_, 'text_L1': help_(language, *names)} for id_, names in self.thing_names.items()],
        }


def lesson_step(line, content, n):
    said, bar, highlight = line.partition(' | ')
    assert bar, 'behind what is said stands what matters, as in " | tea,please"'
    sound = ''
    if said.startswith('focus '):
        _, sound, said = said.split(' ', 2)
    actor, colon, said = said.partition(': ')
    assert colon, 'nobody says it'
    english, spanish = both(said)
    id_ = content.add(actor, english, spanish, to='PLAYER', id_='say_' + slug(english, 40))
    return {'id': str(n), 'content_id': id_, 'phoneme': sound, 'highlight': highlight}


def lessons(adventures, lines):
    """A lesson is a sheet of its own that also fits over its adventure's sheet: it brings the page Pronunciation and
    its lines."""
    out = []
    for n, line in read('lessons.txt'):
        with in_line('source/lessons.txt', n, line):
            assert not NO_BLANK.search(line), PLAIN_BLANKS
            if line.startswith('lesson '):
                parts = line.split(' | ')
                assert len(parts) == 3 and len(parts[0].split()) == 3, 'lesson <name> <adventure> | English | Spanish'
                _, name, of = parts[0].split()
                assert name.startswith('lesson_'), f'the name of a lesson begins with lesson_, as in lesson_{name}'
                assert of in adventures, f'no adventure {of}; there are {" ".join(adventures)}'
                assert all(other['of'] != of for other in out), f'{of} has a lesson already'
                content = Content(of, adventures[of].actors, lines)
                lesson = {'name': name, 'of': of, 'title': parts[1:], 'steps': [], 'content': content, 'at': (n, line)}
                out.append(lesson)
                continue
            assert out, 'before it belongs: lesson <name> <adventure> | English | Spanish'
            if line.startswith('about '):
                assert 'about' not in out[-1], 'the lesson has such a line already'
                out[-1]['about'] = both(line[6:])
            else:
                out[-1]['content'].at = n
                out[-1]['steps'].append(lesson_step(line, out[-1]['content'], len(out[-1]['steps'])))
    for lesson in out:
        with in_line('source/lessons.txt', *lesson['at']):
            assert 'about' in lesson, 'it has no line "about English = Spanish"'
            assert lesson['steps'], 'it has nothing to say'
        home = adventures[lesson['of']].sheet()
        used = {'PLAYER', 'COMPANION'} | {r['NPC Name'] for r in lesson['content'].rows.values()}
        lesson['sheet'] = {
            'Pronunciation': lesson['steps'],
            'ScriptContent': list(lesson['content'].rows.values()),
            'Actors': [a for a in home['Actors'] if a['id'] in used],
            'Config': [r for r in home['Config'] if r['id'] in ('level_url', 'audio_url_prefix')],
        }
        heard = {v for r in lesson['content'].rows.values() for k, v in r.items() if k.startswith('audio_IL')}
        for name in heard:
            lines.rows[name][4].append(lesson['of'] + '_pronun')
    return out


def timings(lessons):
    """When each word of a lesson's line is said: as measured in its recording, guessed from its length without one."""
    out, measured = {}, {}
    if os.path.exists(MEASURED):
        with open(MEASURED, encoding='utf-8') as f:
            measured = json.load(f)
    for lesson in lessons:
        for row in lesson['content'].rows.values():
            for k, name in row.items():
                if k.startswith('audio_IL') and name not in out:
                    at, words = 0.10, []
                    for word in row['text_IL_spkr_male_to_addressee_male'].split():
                        length = 0.12 + 0.052 * len(word.strip('.,?!'))
                        words.append({'start': round(at, 2), 'end': round(at + length, 2)})
                        at += length + (0.30 if word[-1] in ',.?!' else 0.03)
                    out[name] = measured.get(name, words)
    return out


def write(files, path, value):
    files[path] = value if isinstance(value, str) else json.dumps(value, ensure_ascii=False, indent=1) + '\n'


def table(head, rows):
    return '\n'.join('\t'.join(r) for r in [head] + rows) + '\n'


def texts_of_game():
    """The texts of the interface, each by "id" and by language, as the first line says."""
    rows = [[cell.strip() for cell in row] for row in table_of('strings.txt', ' |', len(LANGUAGES) + 1)]
    with in_line('source/strings.txt', *(read('strings.txt') or [(1, '')])[0]):
        is_head = rows and sorted(rows[0]) == sorted(['id', *LANGUAGES])
        assert is_head, f'above the texts stands: id | {" | ".join(LANGUAGES)}'
    return [dict(zip(rows[0], row)) for row in rows[1:]]


def everything(help_=None, written=None):
    """All files, by path. `help_` knows afterwards what a language lacks, and `written` from which line a sheet's row
    comes."""
    help_ = help_ or Help()
    files, lines = {}, Lines()
    adventures = {name: Adventure(name, lines) for name in data.ACTIVITIES}
    sounds = lessons(adventures, lines)
    if written is not None:
        written.update({name: adventure.written for name, adventure in adventures.items()})
        written.update({lesson['name']: lesson['content'].written for lesson in sounds})
    with in_data_py():
        main, native = data.objectives(adventures, sounds, table_of, help_)
    write(files, 'config/objectives.json', main)
    for name, adventure in adventures.items():
        write(files, f'config/{name}.json', adventure.sheet())
    for lesson in sounds:
        write(files, f"config/{lesson['name']}.json", lesson['sheet'])
    for language in LANGUAGES:
        write(files, f'config/{language}_objectives.json', native[language])
        for name, adventure in adventures.items():
            write(files, f'config/{language}_{name}.json', adventure.native(language, help_))
        for lesson in sounds:
            write(
                files,
                f"config/{language}_{lesson['name']}.json",
                {'ScriptContent': lesson['content'].native(language, help_)},
            )
    write(
        files,
        'config/ab_hints_riddle.json',
        {'activities': [{'id': a, 'loading_hint@strings': 'riddle_' + a} for a in data.ACTIVITIES]},
    )
    write(files, 'variations', data.variations(adventures, sounds))
    write(files, 'language_data', data.LANGUAGES)
    write(files, 'audio_timings', timings(sounds))
    write(
        files,
        'arpabet_to_ipa',
        '\n'.join(
            data.SOUNDS.split()[i] + ' ' + data.SOUNDS.split()[i + 1] for i in range(0, len(data.SOUNDS.split()), 2)
        )
        + '\n',
    )
    texts = [[t['id'], t['en'], *(t[code] or t['en'] for code in LANGUAGES)] for t in texts_of_game()]
    write(files, 'mainStrings', table(['id', '', *LANGUAGES], [['text'] * (len(LANGUAGES) + 2)] + texts))
    for place in data.PLACES:
        write(files, f'rules/{place}.txt', data.rules(place))
    write(
        files,
        'lines.tsv',
        table(
            ['file', 'look', 'gender', 'text', 'language', 'activities'],
            [
                [name, look, gender, text, ','.join(languages), ','.join(used)]
                for name, (look, gender, text, languages, used) in sorted(lines.rows.items())
            ],
        ),
    )
    return files
