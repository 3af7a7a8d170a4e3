/*
 * Registers the web page as a modal that holds a stack of its own, with the simple web view as its
 * screen.
 */
import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { SimpleWebview } from './SimpleWebview';

const SimpleWebviewScreen = createStack({ [RouteNames.WEBVIEW.SIMPLE]: { getComponent: () => SimpleWebview } });

export const WEB_PAGE_SCREENS: ScreenTable = {
  [RouteNames.WEBVIEW.MAIN]: { getComponent: () => SimpleWebviewScreen, options: { presentation: 'modal' } },
};
