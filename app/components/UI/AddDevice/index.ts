export { showExtensionCancelledErrorSheet } from './sheets';
