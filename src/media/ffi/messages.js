// Writes the media library's messages as .proto files, from the field lists that come with it.
//   node messages.js <folder of node_modules> <folder to write to>
const fs = require('fs');
const path = require('path');
const { createRequire } = require('module');

const [packages, target] = process.argv.slice(2);
const requireFrom = createRequire(path.join(path.resolve(packages), 'index.js'));
const { proto2, ScalarType } = requireFrom('@bufbuild/protobuf');
const lists = path.join(packages, 'node_modules/@livekit/rtc-ffi-bindings/proto');

// Each file with its types; an enumeration is known by its values, a message by its fields.
const files = new Map();
const fileOf = new Map();
for (const name of fs.readdirSync(lists).filter((name) => name.endsWith('_pb.js'))) {
  const file = name.replace('_pb.js', '');
  const types = Object.values(requireFrom(path.resolve(lists, name)))
    .map((type) => (type.typeName ? type : proto2.getEnumType(type)));
  files.set(file, types);
  for (const type of types) fileOf.set(type.typeName, file);
}

function fileText(file, types) {
  const imports = new Set();
  const nameOf = (kind, type) => {
    if (kind === 'scalar') return ScalarType[type].toLowerCase();
    const home = fileOf.get(type.typeName);
    if (!home) throw new Error(`${type.typeName} stands in no file`);
    if (home !== file) imports.add(home);
    return `.${type.typeName}`;
  };
  const fieldText = (field) =>
    field.kind === 'map'
      ? `map<${nameOf('scalar', field.K)}, ${nameOf(field.V.kind, field.V.T)}> ${field.name} = ${field.no};`
      : `${nameOf(field.kind, field.T)} ${field.name} = ${field.no};`;
  const labelOf = (field) => {
    if (field.kind === 'map') return '';
    return field.repeated ? 'repeated ' : field.req ? 'required ' : 'optional ';
  };

  const block = (head, lines) => [`${head} {`, ...lines.map((line) => `  ${line}`), '}'];
  const typeLines = (type) => {
    const name = type.typeName.split('.').pop();
    if (type.values) return block(`enum ${name}`, type.values.map((v) => `${v.name} = ${v.no};`));
    const inner = types.filter((other) => parentOf(other) === type.typeName).flatMap(typeLines);
    const choices = new Set();
    const fields = type.fields.list().flatMap((field) => {
      if (!field.oneof) return [labelOf(field) + fieldText(field)];
      if (choices.has(field.oneof)) return [];
      choices.add(field.oneof);
      return block(`oneof ${field.oneof.name}`, field.oneof.fields.map(fieldText));
    });
    return block(`message ${name}`, [...inner, ...fields]);
  };

  const outer = types.filter((type) => !types.some((other) => other.typeName === parentOf(type)));
  const body = outer.flatMap(typeLines);
  const head = ['syntax = "proto2";', `package ${parentOf(outer[0])};`];
  return [...head, ...[...imports].map((home) => `import "${home}.proto";`), ...body, ''].join('\n');
}

function parentOf(type) {
  return type.typeName.slice(0, type.typeName.lastIndexOf('.'));
}

fs.mkdirSync(target, { recursive: true });
for (const [file, types] of files)
  fs.writeFileSync(path.join(target, `${file}.proto`), fileText(file, types));
