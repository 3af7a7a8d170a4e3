export { PerpsDeveloperControls } from './PerpsDeveloperControls';
export { PerpsWithdraw } from './PerpsWithdraw';
