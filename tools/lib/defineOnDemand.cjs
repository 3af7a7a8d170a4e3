/**
 * Wraps Metro's serializer for a phone's bundle, so that a module is defined only when it is first required. One
 * function defines them all; Metro's runtime calls it for ids that it does not know yet. Otherwise the engine would
 * create thousands of unused modules at the start, and its garbage collector would walk through them.
 */
exports.defineOnDemand = (serialize) => (entryPoint, preModules, graph, options) => {
  // A part that is loaded later lacks the runtime's scripts, after which the function has to begin.
  if (options.dev || options.modulesOnly || graph.transformOptions.platform === 'web') {
    return serialize(entryPoint, preModules, graph, options);
  }
  const idOf = (module) => options.createModuleId(module.path);
  for (const module of graph.dependencies.values()) idOf(module);
  const modules = [...graph.dependencies.values()]
    .filter((module) => module.output.some(isScript) && options.processModuleFilter(module))
    .sort((a, b) => idOf(a) - idOf(b));

  // The added code follows the previous module on the same line, so that all lines and columns still fit the source
  // map. It ends without a closing bracket, because Metro puts a module's id before the last one.
  const ends = modules.map((_, index) => {
    const next = modules[index + 1];
    return next ? `break;case ${idOf(next)}:` : '}}';
  });
  const begin = `;__registerSegment(0,__defineModule);function __defineModule(id){switch(id){case ${idOf(modules[0])}:`;
  const changed = new Map(modules.map((module, index) => [module.path, withCodeBehind(module, ends[index])]));
  const dependencies = new Map([...graph.dependencies].map(([path, module]) => [path, changed.get(path) ?? module]));
  const last = preModules.length - 1;
  const scripts = preModules.with(last, withCodeBehind(preModules[last], begin));
  return serialize(entryPoint, scripts, { ...graph, dependencies }, options);
};

const isScript = ({ type }) => type.startsWith('js/');

function withCodeBehind(module, added) {
  const output = module.output.map((part) => {
    if (!isScript(part)) return part;
    // A plain copy would lack the module's map, which is no enumerable property.
    const data = Object.defineProperties({}, Object.getOwnPropertyDescriptors(part.data));
    return { ...part, data: Object.defineProperty(data, 'code', { value: `${part.data.code}${added}` }) };
  });
  return { ...module, output };
}
