export { createPredictPlatform } from './createPredictPlatform';
