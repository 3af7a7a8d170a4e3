export { Main } from './Main';
export { ReviewModal } from './ReviewModal';
export type * from './tables';
