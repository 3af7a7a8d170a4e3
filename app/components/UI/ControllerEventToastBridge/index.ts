export { ControllerEventToastBridge, type ToastRegistration } from './ControllerEventToastBridge';
