export { createWebviewNavDetails } from './navigationDetails';
