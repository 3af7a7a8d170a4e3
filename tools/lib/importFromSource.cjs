const { existsSync, readFileSync } = require('node:fs');
const { dirname, join, relative, sep } = require('node:path');

const VIEM = join(dirname(require.resolve('viem/package.json')), '_esm');

/** Entry files that only re-export. Their library declares no side effects, so skipping them is safe. */
const ENTRY_FILES = new Map([
  ['viem', join(VIEM, 'index.js')],
  ['viem/accounts', join(VIEM, 'accounts', 'index.js')],
  ['viem/utils', join(VIEM, 'utils', 'index.js')],
]);

const SVG = 'react-native-svg';
const SVG_ELEMENTS = join(dirname(require.resolve(`${SVG}/package.json`)), 'src', 'elements');

const namesByEntryFile = new Map();

/**
 * A Babel plugin. Metro bundles everything that an entry file exports, used or not. This plugin imports each name from
 * the file that defines it. A name that it can't find is still imported from the entry file.
 */
module.exports = function importFromSource(babel) {
  return {
    visitor: {
      Program(program, { filename: importer, file }) {
        const { body } = program.node;
        // Only on Android: the browser's shapes are all in one file.
        const isSvg = ({ type, source }) =>
          type === 'ImportDeclaration' && source.value === SVG && file.opts.caller?.platform === 'android';
        if (!body.some((statement) => entryFileOf(statement) || isSvg(statement))) return;
        program.node.body = body.flatMap((statement) => {
          if (isSvg(statement) && !isType(statement)) return splitSvg(babel, statement);
          return entryFileOf(statement) ? split(babel, statement, importer) : statement;
        });
        program.scope.crawl();
      },
    },
  };
};

function entryFileOf(statement) {
  return statement.specifiers?.length > 0 && !isType(statement) ? ENTRY_FILES.get(statement.source?.value) : undefined;
}

function isType({ importKind, exportKind }) {
  return importKind === 'type' || exportKind === 'type';
}

/** Makes a statement for each name, as copies: Metro tells an import from a `require` by its position in the file. */
function split(babel, statement, importer) {
  const entryFile = entryFileOf(statement);
  if (!namesByEntryFile.has(entryFile)) namesByEntryFile.set(entryFile, readEntryFile(babel, entryFile));
  return statement.specifiers
    .filter((specifier) => !isType(specifier))
    .map((specifier) => {
      const single = babel.types.cloneNode({ ...statement, specifiers: [specifier] });
      const asked = single.specifiers[0][statement.type === 'ImportDeclaration' ? 'imported' : 'local'];
      const source = namesByEntryFile.get(entryFile).get(asked?.name);
      if (!source) return single;
      asked.name = source.name;
      single.source = babel.types.stringLiteral(toSpecifier(source.from, { entryFile, importer }));
      return single;
    });
}

/** Imports SVG shapes one by one: the entry file loads some forty, and an icon needs two. Each is its file's default export. */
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

/** For each re-exported name, its source file and its name there. */
function readEntryFile(babel, entryFile) {
  const { program } = babel.parseSync(readFileSync(entryFile, 'utf8'), { configFile: false, babelrc: false });
  const names = new Map();
  for (const { type, source, specifiers } of program.body) {
    if (type !== 'ExportNamedDeclaration' || !source) continue;
    for (const { local, exported } of specifiers) {
      if (local) names.set(exported.name, { from: source.value, name: local.name });
    }
  }
  return names;
}

function toSpecifier(from, { entryFile, importer }) {
  if (!from.startsWith('.')) return from;
  return `./${relative(dirname(importer), join(dirname(entryFile), from)).replaceAll(sep, '/')}`;
}
