export { WarningAlert } from './WarningAlert';
