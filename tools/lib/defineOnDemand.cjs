/**
 * Wraps Metro's serializer for a phone's bundle: a module is defined when its id is first asked for, by the one function
 * that Metro's runtime takes for that. Else the engine would make all of them before the first one runs, and its garbage
 * collector would walk through thousands that nobody has used.
 */
exports.defineOnDemand = (serialize) => (entryPoint, preModules, graph, options) => {
  // A part that is loaded later comes without the runtime's scripts, behind which the function would begin.
  if (options.dev || options.modulesOnly || graph.transformOptions.platform === 'web') {
    return serialize(entryPoint, preModules, graph, options);
  }
  const idOf = (module) => options.createModuleId(module.path);
  for (const module of graph.dependencies.values()) idOf(module);
  const modules = [...graph.dependencies.values()]
    .filter((module) => module.output.some(isScript) && options.processModuleFilter(module))
    .sort((a, b) => idOf(a) - idOf(b));

  // What is added stands behind the code of the module before, and has no line of its own: every line and column stays where
  // the source map has it. It has no closing bracket either, since Metro puts a module's id before the last one.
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
