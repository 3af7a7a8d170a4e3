import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

/** Opens a web page from any screen. */
export const createWebviewNavDetails = createNavigationDetails(RouteNames.WEBVIEW.MAIN, RouteNames.WEBVIEW.SIMPLE);
