export { StoppedBatch } from './StoppedBatch';
