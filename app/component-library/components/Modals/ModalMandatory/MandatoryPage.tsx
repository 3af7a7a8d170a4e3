import { TabEmptyState } from '@nembra/design-system';
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { WebView, webViews } from '~/platform/web-view';
import { SCROLL_REPORT_SCRIPT, WEBVIEW_SCROLL_END_EVENT } from './scrollReport';

const CENTRED = 'flex-1 self-center';

/** The page to read. A browser shows it in a tab of its own and cannot follow the reading: there, opening it counts. */
export function MandatoryPage({ url, onEndChange }: { url: string; onEndChange: (isAtEnd: boolean) => void }) {
  const [hasFailed, setHasFailed] = useState(false);
  const fail = () => {
    setHasFailed(true);
    onEndChange(false);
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
      <WebView
        source={{ url }}
        injectedScript={SCROLL_REPORT_SCRIPT}
        onMessage={({ data }) => onEndChange(data === WEBVIEW_SCROLL_END_EVENT)}
        onError={fail}
        // A server's short error page would count as read to its end.
        onHttpError={fail}
      />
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
