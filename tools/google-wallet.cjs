const { withProjectBuildGradle } = require('expo/config-plugins');

const START = /allprojects\s*\{\s*repositories\s*\{/;

/** Lets the build find Google's library for adding cards, where a partner of Google has it. */
module.exports = (config) => {
  const folder = process.env.GOOGLE_WALLET_SDK;
  if (!folder) return config;
  return withProjectBuildGradle(config, (mod) => {
    const { contents } = mod.modResults;
    const repository = `maven { url ${JSON.stringify(`file://${folder}`)} }`;
    // The project may be generated over an earlier one, which has the change already.
    if (contents.includes(repository)) return mod;
    if (!START.test(contents)) throw new Error('The build has no place for a repository');
    mod.modResults.contents = contents.replace(START, (found) => `${found}\n    ${repository}`);
    return mod;
  });
};
