export { EngineService, type RestoreResult, type StartOptions } from './EngineService';
