import { ButtonIcon, HeaderStandard, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { WebView, webViews } from '~/platform/web-view';
import { useParams } from '~/util/navigation/navUtils';
import { openHelpLink } from '~/util/openHelpLink';
import { toPunycodeURL } from '~/util/punycode';

type PageProps = { url: string; title?: string; onBack(): void };

/** Shows a web page for reading, such as the terms or a block explorer. The page has no access to the wallet. */
export function SimpleWebview() {
  const { url, title } = useParams<{ url: string; title?: string }>();
  const { goBack } = useNavigation();
  if (!getHost(url)) {
    return (
      <NoticeScreen
        severity="warning"
        title={strings('webview_error.refused_title')}
        description={strings('webview_error.refused_description')}
        onBack={goBack}
      />
    );
  }
  const page = { url, title, onBack: goBack };
  return webViews.showsEverySite ? <FramedPage key={url} {...page} /> : <PageInNewTab {...page} />;
}

function FramedPage({ url, title, onBack }: PageProps) {
  const tw = useTailwind();
  const [hasFailed, setHasFailed] = useState(false);
  const [shownUrl, setShownUrl] = useState(url);
  // The title stays when a link opens another site, so the host name is shown as well.
  const host = getHost(shownUrl);
  if (hasFailed) {
    return (
      <NoticeScreen
        severity="warning"
        title={strings('webview_error.title')}
        description={strings('webview_error.description')}
        onBack={onBack}
      >
        <NoticeAction label={strings('webview_error.try_again')} onPress={() => setHasFailed(false)} />
      </NoticeScreen>
    );
  }
  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard
        includesTopInset
        title={title ?? host}
        subtitle={title ? host : undefined}
        onBack={onBack}
        endAccessory={
          <ButtonIcon
            iconName="Export"
            accessibilityLabel={strings('web_page.open_outside')}
            onPress={() => openHelpLink(host ? shownUrl : url)}
            twClassName="-mr-2"
          />
        }
      />
      <WebView source={{ url }} onError={() => setHasFailed(true)} onNavigate={(page) => setShownUrl(page.url)} />
    </View>
  );
}

function PageInNewTab({ url, title, onBack }: PageProps) {
  useEffect(() => openHelpLink(url), [url]);
  return (
    <NoticeScreen
      barTitle={title ?? getHost(url)}
      title={strings('web_page.opened_title')}
      description={strings('web_page.opened_description')}
      onBack={onBack}
    >
      <NoticeAction label={strings('web_page.open_again')} variant="secondary" onPress={() => openHelpLink(url)} />
    </NoticeScreen>
  );
}

/** Undefined if the address is not a web page but a local file, a script or another app. */
function getHost(url: string): string | undefined {
  try {
    const { protocol, host } = new URL(url);
    return protocol === 'https:' || protocol === 'http:' ? toPunycodeURL(host) : undefined;
  } catch {
    return undefined;
  }
}
