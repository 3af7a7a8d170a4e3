const { existsSync, readFileSync } = require('node:fs');
const { dirname, join, relative, sep } = require('node:path');

const VIEM = join(dirname(require.resolve('viem/package.json')), '_esm');

/** Doors that only hand names on, of a library that declares no side effects: nothing is lost by passing them. */
const DOORS = new Map([
  ['viem', join(VIEM, 'index.js')],
  ['viem/accounts', join(VIEM, 'accounts', 'index.js')],
  ['viem/utils', join(VIEM, 'utils', 'index.js')],
]);

const SVG = 'react-native-svg';
const SVG_ELEMENTS = join(dirname(require.resolve(`${SVG}/package.json`)), 'src', 'elements');

const namesByDoor = new Map();

/**
 * A Babel plugin. Metro bundles all that a door hands on, used or not; this leads each imported name straight to the
 * file that it comes from. A name that is not found so keeps its way through the door.
 */
module.exports = function importFromSource(babel) {
  return {
    visitor: {
      Program(program, { filename: importer, file }) {
        const { body } = program.node;
        // In a browser the shapes are others, which all lie in one file.
        const isSvg = ({ type, source }) =>
          type === 'ImportDeclaration' && source.value === SVG && file.opts.caller?.platform === 'android';
        if (!body.some((statement) => doorOf(statement) || isSvg(statement))) return;
        program.node.body = body.flatMap((statement) => {
          if (isSvg(statement) && !isType(statement)) return splitSvg(babel, statement);
          return doorOf(statement) ? split(babel, statement, importer) : statement;
        });
        program.scope.crawl();
      },
    },
  };
};

function doorOf(statement) {
  return statement.specifiers?.length > 0 && !isType(statement) ? DOORS.get(statement.source?.value) : undefined;
}

function isType({ importKind, exportKind }) {
  return importKind === 'type' || exportKind === 'type';
}

/** A statement for each name. They are copies, because Metro tells an import from a `require` by its place in the file. */
function split(babel, statement, importer) {
  const door = doorOf(statement);
  if (!namesByDoor.has(door)) namesByDoor.set(door, readDoor(babel, door));
  return statement.specifiers
    .filter((specifier) => !isType(specifier))
    .map((specifier) => {
      const single = babel.types.cloneNode({ ...statement, specifiers: [specifier] });
      const asked = single.specifiers[0][statement.type === 'ImportDeclaration' ? 'imported' : 'local'];
      const source = namesByDoor.get(door).get(asked?.name);
      if (!source) return single;
      asked.name = source.name;
      single.source = babel.types.stringLiteral(toSpecifier(source.from, { door, importer }));
      return single;
    });
}

/** This door runs some forty shapes and filters, of which an icon needs two. Each is the default export of its file. */
function splitSvg({ types }, statement) {
  return statement.specifiers
    .filter((specifier) => !isType(specifier))
    .map((specifier) => {
      const single = types.cloneNode({ ...statement, specifiers: [specifier] });
      const name = specifier.type === 'ImportDefaultSpecifier' ? 'Svg' : specifier.imported?.name;
      if (!existsSync(join(SVG_ELEMENTS, `${name}.tsx`))) return single;
      single.specifiers = [types.importDefaultSpecifier(single.specifiers[0].local)];
      single.source = types.stringLiteral(`${SVG}/src/elements/${name}`);
      return single;
    });
}

/** For each name that the door hands on: where from, and the name there. */
function readDoor(babel, door) {
  const { program } = babel.parseSync(readFileSync(door, 'utf8'), { configFile: false, babelrc: false });
  const names = new Map();
  for (const { type, source, specifiers } of program.body) {
    if (type !== 'ExportNamedDeclaration' || !source) continue;
    for (const { local, exported } of specifiers) {
      if (local) names.set(exported.name, { from: source.value, name: local.name });
    }
  }
  return names;
}

function toSpecifier(from, { door, importer }) {
  if (!from.startsWith('.')) return from;
  return `./${relative(dirname(importer), join(dirname(door), from)).replaceAll(sep, '/')}`;
}
