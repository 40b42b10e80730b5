#!/usr/bin/env python3
"""Turns the text files of the languages into C++.

generate.py members <out.h>            the members of AppLocalizations, from the English texts
generate.py tables <out.cpp>           the texts of every language as constant tables
generate.py qml <out.h>                the object that QML reads the texts from
"""
import json
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
LANGUAGES = ["ar", "bn", "en", "es", "fr", "hi", "ru"]
FORMS = ["zero", "one", "two", "few", "many", "other"]
TYPES = {"text": "const QString &", "int": "int "}


def read(name):
    return json.loads((HERE / name).read_text(encoding="utf-8"))


def texts(language):
    path = f"texts/{language}.json"
    return read(path) if (HERE / path).exists() else {}


class Catalogue:
    """Which key has which parameters and which slot of the tables. A plural key has six slots."""

    def __init__(self):
        self.english = texts("en")
        self.parameters = read("parameters.json")
        self.slots = {}
        self.size = 0
        for key, value in self.english.items():
            self.slots[key] = self.size
            self.size += len(FORMS) if isinstance(value, dict) else 1
        # An alias is a second name for a text: it has the slot and the parameters of the first.
        self.aliases = read("aliases.json")

    def keys(self):
        for key in self.english:
            yield key, key
        yield from self.aliases.items()

    def plural(self, key):
        return isinstance(self.english[key], dict)

    def signature(self, key):
        types = self.parameters[key]
        return ", ".join(f"{TYPES[t]}p{i}" for i, t in enumerate(types, 1))

    def arguments(self, key):
        return ", ".join(f"p{i}" for i in range(1, len(self.parameters[key]) + 1))


def members(catalogue):
    for key, source in catalogue.keys():
        slot = catalogue.slots[source]
        if source not in catalogue.parameters:
            yield f"QString {key}() const {{ return text({slot}); }}"
            continue
        call = "plural" if catalogue.plural(source) else "filled"
        arguments = catalogue.arguments(source)
        if call == "filled":
            arguments = f"{{{arguments}}}"
        yield (f"QString {key}({catalogue.signature(source)}) const"
               f" {{ return {call}({slot}, {arguments}); }}")


def literal(text):
    escapes = {'"': '\\"', "\\": "\\\\", "\n": "\\n", "\t": "\\t", "?": "\\?"}
    return "".join(escapes.get(c, c) for c in text)


def tables(catalogue):
    yield '#include "l10n/tables.h"'
    yield "namespace l10n {"
    for language in LANGUAGES:
        own = texts(language)
        yield f"static constexpr char16_t {language}Texts[] ="
        offsets, position = [], 0
        for key, english in catalogue.english.items():
            value = own.get(key, english)
            forms = [value.get(f, "") for f in FORMS] if isinstance(value, dict) else [value]
            for form in forms:
                offsets.append(position)
                position += len(form.encode("utf-16-le")) // 2 + 1
                yield f'  u"{literal(form)}\\0"'
        offsets.append(position)
        yield "  ;"
        yield f"static constexpr quint32 {language}Offsets[] = {{{','.join(map(str, offsets))}}};"
    yield "const LanguageTable languageTables[] = {"
    for language in LANGUAGES:
        yield f'  {{"{language}", {language}Texts, {language}Offsets}},'
    yield "};"
    yield "}"


def qml(catalogue):
    fixed = [key for key, source in catalogue.keys() if source not in catalogue.parameters]
    templates = [(k, s) for k, s in catalogue.keys() if s in catalogue.parameters]
    yield "#pragma once"
    yield '#include "ui/texts/texts_base.h"'
    yield "namespace ui {"
    yield "class TextTemplates : public QObject {"
    yield "  Q_OBJECT"
    yield " public:"
    yield "  using QObject::QObject;"
    for key, source in templates:
        yield (f"  Q_INVOKABLE QString {key}({catalogue.signature(source)}) const"
               f" {{ return l10n::texts().{key}({catalogue.arguments(source)}); }}")
    yield "};"
    yield "class Texts : public TextsBase {"
    yield "  Q_OBJECT"
    yield "  QML_ELEMENT"
    yield "  QML_SINGLETON"
    for key in fixed:
        yield f"  Q_PROPERTY(QString {key} READ {key} NOTIFY changed FINAL)"
    for key, _ in templates:
        yield f"  Q_PROPERTY(QJSValue {key} READ {key} NOTIFY changed FINAL)"
    yield " public:"
    yield "  Texts() : TextsBase(new TextTemplates) {}"
    for key in fixed:
        yield f"  QString {key}() const {{ return l10n::texts().{key}(); }}"
    for key, _ in templates:
        yield f'  QJSValue {key}() const {{ return function(QStringLiteral("{key}")); }}'
    yield "};"
    yield "}"


def main():
    kind, target = sys.argv[1], Path(sys.argv[2])
    lines = {"members": members, "tables": tables, "qml": qml}[kind](Catalogue())
    target.parent.mkdir(parents=True, exist_ok=True)
    content = "\n".join(lines) + "\n"
    if not target.exists() or target.read_text(encoding="utf-8") != content:
        target.write_text(content, encoding="utf-8")


main()
