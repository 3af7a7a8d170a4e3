import { HeaderStandard, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { redactUrlToken, AgenticCliApprovalService as service } from '~/core/SDKConnectV2';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { WebView, type WebViewMessage } from '~/platform/web-view';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { useHandedOverSecret } from '~/util/secretHandover';

/** Web page on which the user approves or rejects an action of the command-line tool. */
export function AgenticCliApproval() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { rudedSignature: signatureKey, ...approval } =
    useParams<RouteParams[typeof RouteNames.AGENTIC_CLI_APPROVAL.CONFIRM]>();
  const rudedSignature = useHandedOverSecret(signatureKey);
  const [url] = useState(() => service.buildWebViewUrl({ ...approval, rudedSignature }));
  const [error, setError] = useState<'load' | 'submit'>();

  function takeMessage({ data, origin }: WebViewMessage): void {
    const event = service.shouldLoadInWebView(origin) ? service.parseEvent(data) : undefined;
    if (!event || (approval.approvalId && event.approvalId !== approval.approvalId)) return;
    if (event.type !== 'error') {
      goBack();
      return;
    }
    AppLogger.error(new Error(event.message), 'AgenticCliApproval: hosted approval page reported an error');
    setError('submit');
  }

  function reportLoadFailure(statusCode?: number): void {
    AppLogger.error(new Error('WebView failed to load'), {
      message: 'AgenticCliApproval: WebView load failed',
      statusCode,
      url: redactUrlToken(url),
    });
    setError('load');
  }

  if (error) {
    return (
      <NoticeScreen
        severity="warning"
        title={strings(`sdk_connect_v2.agentic_cli_approval.${error}_error`)}
        description={strings(`sdk_connect_v2.agentic_cli_approval.${error}_error_description`)}
        onBack={goBack}
      >
        {error === 'load' ? (
          <NoticeAction
            label={strings('sdk_connect_v2.agentic_cli_approval.try_again')}
            onPress={() => setError(undefined)}
          />
        ) : null}
      </NoticeScreen>
    );
  }
  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard
        includesTopInset
        title={strings('sdk_connect_v2.agentic_cli_approval.title')}
        subtitle={new URL(url).host}
        onBack={goBack}
      />
      <WebView
        source={{ url }}
        onMessage={takeMessage}
        shouldLoad={service.shouldLoadInWebView}
        onHttpError={({ statusCode }) => reportLoadFailure(statusCode)}
        onError={() => reportLoadFailure()}
      />
    </View>
  );
}
