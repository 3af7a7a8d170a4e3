import { ButtonIcon, TabEmptyState } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { WebView, type WebViewHandle, webViews } from '~/platform/web-view';
import { SCROLL_REPORT_SCRIPT, SCROLL_TO_END_SCRIPT, WEBVIEW_SCROLL_END_EVENT } from './scrollReport';

const CENTRED = 'flex-1 self-center';

type MandatoryPageProps = { url: string; onEndChange: (isAtEnd: boolean) => void; scrollArrowTestID?: string };

/**
 * The page that the user must read. A browser opens it in its own tab and cannot see how far the user reads, so there
 * it counts as read once opened.
 */
export function MandatoryPage({ url, onEndChange, scrollArrowTestID }: MandatoryPageProps) {
  const [hasFailed, setHasFailed] = useState(false);
  const [isAtEnd, setIsAtEnd] = useState(false);
  /** The page's origin after redirects. */
  const [origin, setOrigin] = useState<string>();
  const webView = useRef<WebViewHandle>(null);
  const tell = (isNowAtEnd: boolean) => {
    setIsAtEnd(isNowAtEnd);
    onEndChange(isNowAtEnd);
  };
  const fail = () => {
    setHasFailed(true);
    tell(false);
  };

  if (hasFailed) {
    return (
      <TabEmptyState
        description={strings('webview_error.description')}
        actionButtonText={strings('webview_error.try_again')}
        onAction={() => setHasFailed(false)}
        twClassName={CENTRED}
      />
    );
  }
  if (webViews.showsEverySite) {
    return (
      <>
        <WebView
          ref={webView}
          source={{ url }}
          injectedScript={SCROLL_REPORT_SCRIPT}
          onMessage={({ data }) => tell(data === WEBVIEW_SCROLL_END_EVENT)}
          onNavigate={(page) => setOrigin(page.origin)}
          onError={fail}
          // Otherwise a short error page would count as read to its end.
          onHttpError={fail}
        />
        {origin && !isAtEnd ? (
          <ButtonIcon
            iconName="ArrowDown"
            size="lg"
            twClassName="bg-section"
            accessibilityLabel={strings('controls.to_end')}
            onPress={() => webView.current?.injectScript(SCROLL_TO_END_SCRIPT, origin)}
            style={{ position: 'absolute', right: 16, bottom: 16 }}
            testID={scrollArrowTestID}
          />
        ) : null}
      </>
    );
  }
  return (
    <TabEmptyState
      description={strings('controls.read_first')}
      actionButtonText={strings('controls.open_text')}
      onAction={() => links.open(url).then(() => onEndChange(true), fail)}
      twClassName={CENTRED}
    />
  );
}
