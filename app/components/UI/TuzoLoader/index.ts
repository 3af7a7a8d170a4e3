export { TuzoLoader } from './TuzoLoader';
export { TuzoLoaderSelectorsIDs } from './testIds';
