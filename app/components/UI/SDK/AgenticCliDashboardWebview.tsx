import { HeaderStandard, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { NoticeScreen } from '~/components/UI/NoticeScreen';
import { AgenticCliDashboardWebviewService as service } from '~/core/SDKConnectV2';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { links } from '~/platform/links';
import { WebView, type WebViewMessage } from '~/platform/web-view';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { useHandedOverSecret } from '~/util/secretHandover';

/** Web dashboard on which the user approves the login of the command-line tool. */
export function AgenticCliDashboardWebview() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { dashboardUrl, dashboardToken, requestId } = useParams<RouteParams[typeof RouteNames.AGENTIC_CLI_DASHBOARD]>();
  const token = useHandedOverSecret(dashboardToken);
  const [page] = useState(() => buildPage(dashboardUrl, token));
  const [error, setError] = useState(page.error);
  const isApproved = useRef(false);

  const endRequest = useEffectEvent(() => {
    if (!isApproved.current) service.resolve(requestId, undefined);
  });
  // However the screen closes, the command-line tool is notified.
  useEffect(() => () => endRequest(), []);

  function takeMessage({ data, origin }: WebViewMessage): void {
    if (!service.shouldLoadInWebView(origin)) return;
    const event = service.parseEvent(data);
    if (event?.type === 'approved') {
      isApproved.current = true;
      service.resolve(requestId, event.cliToken);
      goBack();
    } else if (event?.type === 'error')
      setError(event.message || strings('sdk_connect_v2.agentic_cli_dashboard_webview.load_error'));
    else if (event) goBack();
  }

  function shouldLoad(url: string): boolean {
    if (service.shouldLoadInWebView(url)) return true;
    links
      .open(url)
      .catch((failure) => AppLogger.error(failure, 'AgenticCliDashboardWebview: failed to open external URL'));
    return false;
  }

  if (error || !page.url) {
    return (
      <NoticeScreen
        severity="warning"
        title={strings('sdk_connect_v2.agentic_cli_dashboard_webview.failed')}
        description={error ?? ''}
        onBack={goBack}
      />
    );
  }
  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard
        includesTopInset
        title={strings('sdk_connect_v2.agentic_cli_dashboard_webview.title')}
        subtitle={new URL(page.url).host}
        onBack={goBack}
      />
      <WebView
        source={{ url: page.url }}
        onMessage={takeMessage}
        shouldLoad={shouldLoad}
        onError={() => setError(strings('sdk_connect_v2.agentic_cli_dashboard_webview.load_error'))}
      />
    </View>
  );
}

function buildPage(dashboardUrl: string, token: string | undefined): { url?: string; error?: string } {
  // The token is kept only for one screen: after a restart it is gone.
  if (!token) return { error: strings('sdk_connect_v2.agentic_cli_dashboard_webview.closed_error') };
  try {
    return { url: service.buildWebViewUrl(dashboardUrl, token) };
  } catch (error) {
    AppLogger.error(error, 'AgenticCliDashboardWebview: failed to build URL');
    return { error: strings('sdk_connect_v2.agentic_cli_dashboard_webview.load_error') };
  }
}
