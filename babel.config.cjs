module.exports = (api) => {
  api.cache(true);
  return {
    presets: ['babel-preset-expo'],
    plugins: ['./tools/lib/importFromSource.cjs'],
    // The phone's compiler breaks down on a function that a constructor has as its parameter's default.
    overrides: [{ test: /node_modules\/@ledgerhq\//, plugins: ['@babel/plugin-transform-parameters'] }],
  };
};
