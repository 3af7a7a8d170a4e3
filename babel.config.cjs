// It comes with the preset.
const transformParameters = require.resolve('@babel/plugin-transform-parameters', {
  paths: [require.resolve('babel-preset-expo')],
});

module.exports = (api) => {
  api.cache(true);
  return {
    presets: ['babel-preset-expo'],
    plugins: ['./tools/lib/importFromSource.cjs'],
    // The phone's compiler crashes on a constructor's default value that is an arrow function with `this` in it.
    overrides: [{ test: (file = '') => file.includes('@ledgerhq'), plugins: [transformParameters] }],
  };
};
