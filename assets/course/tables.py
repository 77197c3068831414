"""What is wrong in the tables of source/: data.py, and the lists of words and texts. Each is told with its line."""
import ast
import os
import re

from reading import HERE, LANGUAGES, TEXTS, both, data, decoded, in_line, read, table_of

WORLD = os.path.join(HERE, '..', 'world')
COLOUR = '[0-9A-Fa-f]{6}', 'no colour such as 2F8F63'
ID = '[A-Za-z0-9_]+', 'no id such as room_done: it has only letters without accents, digits and _'
# With what lines of each adventure begin.
HEAD = ('place', 'title', *TEXTS, 'actor COMPANION', '==')


def lines_of_data():
    """By table and row, the line in data.py; and that of each table."""
    for statement in ast.parse(decoded(data.__file__)).body:
        if isinstance(statement, ast.Assign) and isinstance(statement.targets[0], ast.Name):
            table, rows = statement.targets[0].id, statement.value
            yield (table, ''), statement.lineno
            for row in getattr(rows, 'keys', None) or getattr(rows, 'elts', []):
                id_ = row.elts[0] if isinstance(row, ast.Tuple) and row.elts else row
                if isinstance(id_, ast.Constant):
                    yield (table, id_.value), id_.lineno


LINES_OF_DATA = dict(lines_of_data())


def in_data(table, row=''):
    return f'source/data.py, line {LINES_OF_DATA.get((table, row), LINES_OF_DATA[table, ""])} ({row or table})'


def cells_of_data():
    """The cells of each table in data.py, with their names, as they are written there."""
    for table in ast.walk(ast.parse(decoded(data.__file__))):
        if isinstance(table, ast.Dict):
            yield [(key, cell) for key, cell in zip(table.keys, table.values) if isinstance(key, ast.Constant)]


def ids_by_table():
    """The ids of each table, with their lines. The later one of two that are the same would quietly take the other's
    place."""
    tables = {'lexicon.txt': '|', 'sounds.txt': '\t', 'strings.txt': ' | '}
    tables |= {f'languages/{code}.tsv': '\t' for code in LANGUAGES if code not in ('en', 'es')}
    for name, separator in tables.items():
        yield name, [(n, line.split(separator)[0]) for n, line in read(name)]
    families = [(n, line.partition(' = ')[0].lower().split()[2:]) for n, line in read('words.txt')]
    yield 'words.txt', [(n, word) for n, family in families for word in family]
    yield 'lessons.txt', [(n, line.split()[1]) for n, line in read('lessons.txt') if line.startswith('lesson ')]
    for cells in cells_of_data():
        yield 'data.py', [(key.lineno, key.value) for key, _ in cells]
    # The names of the first and the counts of the second are found by the id alone.
    for tables in (('ACTIVITIES', 'CHAPTERS', 'LEVELS', 'COUNTED'), ('COUNTED', 'BAG', 'MEMORY')):
        yield 'data.py', [(n, row) for (table, row), n in lines_of_data() if row and table in tables]


def there_twice():
    for name, ids in ids_by_table():
        lines = {}
        for n, id_ in ids:
            if id_ in lines:
                yield f'source/{name}, lines {lines[id_]} and {n}: {id_} is there twice'
            lines[id_] = n


def unknown(at, what, name, known):
    """One thing to tell where a name isn't known, else none."""
    if name not in known:
        yield f'{at}: {f"no {what} {name}" if name else f"the {what} is missing"}; there are {" ".join(known)}'


# ---- data.py


BOTH = 'English', 'Spanish'
# How a row of each table is written. Where columns have names, there can be more of them.
ROWS = {
    'PLACES': {'name': 'Pond Park', 'icon': 'icons/park', 'picture': 'scenes/friends', 'spots': {}},
    'HOW': BOTH,
    'AGAIN': BOTH,
    'BACK': BOTH,
    'LOOK': BOTH,
    'ACTIVITIES': {
        'chapter': 'arrival',
        'icon': 'hotel',
        'colour': '2F8F63',
        'opens': 'room_done',
        'speed': '11_15_22',
        'accuracy': '90_65_30',
        'words': 'room bed key',
    },
    'COUNTED': ('coins', 'monedas', 'You get one for …', 'Recibes una por …', 'coin', 'normal', 'hard()'),
    'BAG': BOTH,
    'CHAPTERS': ('Friends', 'Amigos', 'Cakes and boats.', 'Tartas y barcas.', 'park'),
    'LEVELS': ('starter', BOTH, '2F8F63', ['arrival', 'friends']),
    'FLAGS': ('en', 'English', 'English', 'I speak English.'),
    'SPOTS': 'bench tree',
}


def unlike(value, example):
    """What isn't written as in the example."""
    if type(value) is not type(example) or value == [] or isinstance(value, tuple) and len(value) != len(example):
        yield f'{value!r} is not written like {example!r}'
    elif isinstance(value, dict):
        for column, cell in example.items():
            wrong = unlike(value[column], cell) if value.get(column, '') != '' else ['it is missing']
            yield from (f'{column}: {what}' for what in wrong)
    elif isinstance(value, tuple):
        for one, cell in zip(value, example):
            yield from unlike(one, cell)


def wrong_rows():
    """What is so wrong that nobody can look further."""
    for table, example in ROWS.items():
        rows = getattr(data, table)
        if not rows:
            yield f'source/data.py has no table {table}'
        elif isinstance(rows, dict):
            yield from (f'{in_data(table, id_)}: {what}' for id_, row in rows.items() for what in unlike(row, example))
        else:
            for row in rows if isinstance(rows, list) else [rows]:
                yield from (f'{in_data(table, row and row[0])}: {what}' for what in unlike(row, example))


def wrong_ids():
    """Commands and cells take ids apart at other signs."""
    for table, id_ in LINES_OF_DATA:
        if table in ('PLACES', 'ACTIVITIES', 'COUNTED', 'BAG', 'MEMORY', 'CHAPTERS', 'LEVELS', 'CONFIG') and id_ != '':
            if not re.fullmatch(ID[0], str(id_)):
                yield f"{in_data(table, id_)}: '{id_}' is {ID[1]}"


def wrong_counts():
    for name in ('SOFT', 'HARD', 'ACCRUE', 'traveller'):
        if name not in data.COUNTED:
            yield f'{in_data("COUNTED")}: {name} is missing, which the game counts'
    for name, row in data.COUNTED.items():
        yield from unknown(in_data('COUNTED', name), 'way to be shown', row[-2], ('normal', 'progression', 'hidden'))
        if not re.fullmatch(r'((hard|inventory|purchasable)\([\w|]*\) ?)*', row[-1]):
            yield f'{in_data("COUNTED", name)}: no tag {row[-1]}; there are hard() inventory() purchasable(…|…)'
    # What an offer costs, and what it brings.
    amount = rf'\d+\*({"|".join([*data.COUNTED, *data.BAG])})'
    wanted = {
        'cost_soft': (amount, "'20*SOFT'"),
        'cost_hard': (r'\d+', '0'),
        'rewards': (f'{amount}(;{amount})*', "'3*postcard;4*HARD'"),
    }
    for key, cell in (cell for cells in cells_of_data() for cell in cells):
        pattern, example = wanted.get(key.value, ('', ''))
        if pattern and isinstance(cell, ast.Constant) and not re.fullmatch(pattern, str(cell.value)):
            yield (
                f'source/data.py, line {cell.lineno}: {key.value} = {cell.value!r} is no amount, as {example} is; there '
                f'are {" ".join(data.COUNTED)}'
            )


def wrong_places():
    for name, row in data.PLACES.items():
        at = in_data('PLACES', name)
        for label, amount in row['spots'].items():
            yield from unknown(at, 'kind of spot', label, data.SPOT_KINDS)
            if not re.fullmatch(r'\d+(-\d+|\+)?', str(amount)):
                yield f"{at}: {label} = '{amount}' is no amount such as 3, 3+ or 3-5"
    for place in data.SPOTS:
        yield from unknown(in_data('SPOTS', place), 'place', place, data.PLACES)
    for thing in data.THINGS:
        if not os.path.exists(os.path.join(WORLD, 'things', thing + '.glb')):
            yield f'{in_data("THINGS")}: assets/world/things has no {thing}.glb'


def wrong_levels():
    """The map shows the chapters of a level, and the adventures of a chapter."""
    if not re.fullmatch(COLOUR[0], data.CONFIG.get('backgroundColor', '')):
        yield f'{in_data("CONFIG", "backgroundColor")}: it is {COLOUR[1]}'
    for level in data.LEVELS:
        at = in_data('LEVELS', level[0])
        if not re.fullmatch(COLOUR[0], level[2]):
            yield f'{at}: {level[2]} is {COLOUR[1]}'
        for chapter in level[3]:
            yield from unknown(at, 'chapter', chapter, data.CHAPTERS)
    shown = [chapter for *_, chapters in data.LEVELS for chapter in chapters]
    for chapter in data.CHAPTERS:
        at = in_data('CHAPTERS', chapter)
        if shown.count(chapter) != 1:
            yield f'{at}: it stands in {shown.count(chapter)} levels of LEVELS, and the map shows what stands in one'
        if all(row['chapter'] != chapter for row in data.ACTIVITIES.values()):
            yield f'{at}: no adventure in ACTIVITIES has this chapter'


def wrong_activities():
    """An adventure is a text and a row."""
    words = {line.split('|')[0] for _, line in read('lexicon.txt')}
    openers = [row['opens'] for row in data.ACTIVITIES.values()]
    share = '([1-9][0-9]?|100)'
    for name, row in data.ACTIVITIES.items():
        at = in_data('ACTIVITIES', name)
        for column, pattern, right in (
            ('opens', *ID),
            ('speed', r'0|\d+_\d+_\d+', 'neither 0 nor three limits such as 9_13_20'),
            ('accuracy', f'0|{share}_{share}_{share}', 'neither 0 nor three shares of 100 such as 90_65_30'),
            ('colour', *COLOUR),
        ):
            if not re.fullmatch(pattern, row[column]):
                yield f"{at}: {column} = '{row[column]}' is {right}"
        yield from unknown(at, 'chapter', row['chapter'], data.CHAPTERS)
        if row.get('assessment', False) not in (True, False):
            yield f'{at}: assessment is True or False, without quotes'
        if 'needs' not in row or row['needs'] and row['needs'] not in openers:
            yield f'{at}: needs is neither empty nor what another one opens, which is {" ".join(openers)}'
        practised = row['words'].split()
        for word in dict.fromkeys(practised):
            if word not in words:
                yield f'{at}: source/lexicon.txt has no word {word}'
            if practised.count(word) > 1:
                yield f'{at}: the word {word} is there twice'
        if not os.path.exists(os.path.join(HERE, 'source', name + '.txt')):
            yield f'{at}: there is no text source/{name}.txt'
            continue
        lines = [(n, ' '.join(line.split())) for n, line in read(name + '.txt')]
        for word in HEAD:
            if not any(line.startswith(word + ' ') for _, line in lines):
                yield f'source/{name}.txt has no line that begins with "{word}"'
        for n, line in lines:
            if line.startswith('place '):
                yield from unknown(f'source/{name}.txt, line {n}', 'place', line[6:], data.PLACES)


# ---- the lists of words


def wrong_lexicon():
    rows = table_of('lexicon.txt', '|', 8)
    words, heard, nowhere = {row[0] for row in rows}, {row[0] for row in table_of('sounds.txt', '\t', 3)}, {}
    for (n, _), (word, _, level, kind, meaning, example, activity, more) in zip(read('lexicon.txt'), rows):
        at = f'source/lexicon.txt, line {n} ({word})'
        if not re.fullmatch('[a-z_]+', word):
            yield f'{at}: an id has only small letters and _, as bus_stop has'
        elif word not in heard:
            yield f'{at}: source/sounds.txt has no word {word}'
        yield from unknown(at, 'level', level, data.CEFR)
        yield from unknown(at, 'kind', kind, data.KINDS)
        if activity not in data.ACTIVITIES:
            nowhere.setdefault(activity, []).append(str(n))
        for cell in filter(None, more.split(';')):
            if not re.fullmatch('u|(pl|past|er|rf|af|w)=[^=]+', cell):
                yield f'{at}: {cell} is neither u nor one of pl=… past=… er=… rf=… af=… w=…, with ; between them'
        for what, cell in (('definition', meaning), ('example', example)):
            if not cell:
                yield f'{at}: the {what} is missing'
    for activity, lines in nowhere.items():
        yield from unknown(f'source/lexicon.txt, line {", ".join(lines)}', 'adventure', activity, data.ACTIVITIES)
    for n, line in read('sounds.txt'):
        if not all(line.split('\t')):
            yield f'source/sounds.txt, line {n}: a word, its sounds and how to say it, with a tab between them'
    for place, shown in data.SPOTS.items():
        for word in shown.split():
            if word not in words:
                yield f'{in_data("SPOTS", place)}: source/lexicon.txt has no word {word}, which stands there'


def wrong_families():
    words = {row[0] for row in table_of('lexicon.txt', '|', 8)}
    for (n, line), (level, kind, family) in zip(read('words.txt'), table_of('words.txt', ' ', 3, 3)):
        at = f'source/words.txt, line {n}'
        yield from unknown(at, 'level', level, data.CEFR)
        yield from unknown(at, 'kind', kind, data.KINDS + data.MORE_KINDS)
        with in_line('source/words.txt', n, line):
            family, spanish = both(family)
            assert family, 'the word is missing'
        if family.split()[0] not in words and not spanish:
            yield f'{at}: {family.split()[0]} is no word of the word book and needs its Spanish, " = ..."'


def check():
    """Ends the program, and says why, where something is missing, there twice, or has a name that nothing has."""
    # The later ones take what the first ones look at for granted.
    for kinds in (
        (there_twice, wrong_rows, wrong_ids),
        (wrong_counts, wrong_places, wrong_levels, wrong_activities, wrong_lexicon, wrong_families),
    ):
        if wrong := [what for kind in kinds for what in kind()]:
            raise SystemExit('\n'.join('! ' + what for what in dict.fromkeys(wrong)))
