export * from './EngineService';
