export { AppStateEventProcessor } from './AppStateEventProcessor';
