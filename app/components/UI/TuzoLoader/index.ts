export { TuzoLoader, TuzoLoader as default } from './TuzoLoader';
export { TuzoLoaderSelectorsIDs } from './testIds';
