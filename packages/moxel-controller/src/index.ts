export type { SandboxWebView } from './execution/createWebViewStream';
export {
  type ExecutionServiceMessenger,
  type ExecutionServiceOptions,
  WebViewExecutionService,
} from './execution/WebViewExecutionService';
