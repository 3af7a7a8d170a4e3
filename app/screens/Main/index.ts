export { Main } from './Main';
export { ReviewModal } from './ReviewModal';
