const { readFileSync, rmSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');

const MENDS = [
  require('./keychain-errors.cjs'),
  require('./web-view-camera.cjs'),
  require('./web-view-windows.cjs'),
  ...require('./web-view-questions.cjs'),
];

/** Mends the native sources of the installed libraries, and fails where a library has changed under its mend. */
function mendLibraries(folder) {
  for (const { file, isMended, mend } of MENDS) {
    const path = join(folder, file);
    const source = readFileSync(path, 'utf8');
    if (isMended(source)) continue;
    const mended = mend(source);
    if (!isMended(mended)) throw new Error(`The mend no longer fits ${file}`);
    // Another checkout may share the file.
    rmSync(path);
    writeFileSync(path, mended);
  }
}

module.exports = { MENDS, mendLibraries };

if (require.main === module) mendLibraries(join(__dirname, '../../node_modules'));
