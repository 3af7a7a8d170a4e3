export { getSimulationConfig } from './getSimulationConfig';
