import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

/** Shows a web page, from any screen. */
export const createWebviewNavDetails = createNavigationDetails(RouteNames.WEBVIEW.MAIN, RouteNames.WEBVIEW.SIMPLE);
