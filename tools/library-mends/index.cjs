const { withSettingsGradle } = require('expo/config-plugins');

const STEP = `
// The app is never built from the libraries' own sources: what is installed anew is mended first, or the build ends here.
providers.exec {
  workingDir(rootDir.parentFile)
  commandLine("node", "tools/library-mends/mendLibraries.cjs")
}.standardOutput.asText.get()
`;

/** Lets every build of the native project mend the libraries before it compiles them. */
module.exports = (config) =>
  withSettingsGradle(config, (mod) => {
    const { contents } = mod.modResults;
    // The project may be generated over an earlier one, which has the change already.
    if (!contents.includes(STEP)) mod.modResults.contents = contents + STEP;
    return mod;
  });
