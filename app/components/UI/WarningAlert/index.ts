export { WarningAlert, WarningAlert as default } from './WarningAlert';
