export { createPredictPlatform } from './createPredictPlatform';
export { withPredictNextTrace } from './withPredictNextTrace';
