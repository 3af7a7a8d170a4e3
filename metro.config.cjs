const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { defineOnDemand } = require('./tools/lib/defineOnDemand.cjs');
const { configureCache } = require('./tools/lib/metroCache.cjs');

function forProject(folder) {
  const config = getDefaultConfig(folder);
  Object.assign(config, configureCache({ isRelease: isProductionBuild() }));
  config.watchFolders = [...new Set([...config.watchFolders, __dirname])];
  // A production build takes `name.production.ts` in place of `name.ts`, so that the developer's screens are not in it. Its
  // testers have them in a release candidate.
  if (isProductionBuild() && process.env.EXPO_PUBLIC_ENVIRONMENT !== 'rc')
    config.resolver.sourceExts = ['production.ts', ...config.resolver.sourceExts];
  // A module runs when it is first used, so the first screen does not wait for the code of all the others.
  config.transformer.getTransformOptions = async () => ({
    transform: { experimentalImportSupport: true, inlineRequires: true },
  });
  config.serializer.customSerializer = defineOnDemand(config.serializer.customSerializer);
  config.resolver.resolveRequest = (context, name, platform) => {
    // For a phone this name leads to a second, CommonJS copy of the library and of all that it uses.
    if (name === 'viem/utils')
      return { type: 'sourceFile', filePath: join(__dirname, 'node_modules/viem/_esm/utils/index.js') };
    // Nitro starts the worklets' runtime if it finds it, so that its objects could be handed to a worklet. None is.
    if (name === 'react-native-worklets' && context.originModulePath.includes('react-native-nitro-modules'))
      return { type: 'empty' };
    return context.resolveRequest(context, name, platform);
  };
  return config;
}

// The same rules as in app/platform/build-settings/environment.ts.
function isProductionBuild() {
  const { NODE_ENV, EXPO_PUBLIC_ENVIRONMENT: named } = process.env;
  return named === 'production' || named === 'rc' || (NODE_ENV === 'production' && named !== 'local');
}

// A release is a production build even where nobody has said so: without its settings it would only crash on the phone.
if (isProductionBuild()) require('tsx/cjs/api').require('./app/platform/build-settings/index.ts', __filename);

module.exports = Object.assign(forProject(__dirname), { forProject });
