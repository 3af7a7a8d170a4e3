import { TabEmptyState } from '@nembra/design-system';
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { webViews } from '~/platform/web-view';

const CENTRED = 'flex-1 self-center';

/** The page to read. A browser shows it in a tab of its own and cannot follow the reading: there, opening it counts. */
export function MandatoryPage({ url, onEndChange }: { url: string; onEndChange: (isAtEnd: boolean) => void }) {
  const [hasFailed, setHasFailed] = useState(false);
  const { PageView } = webViews;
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
  if (PageView) return <PageView url={url} onError={fail} onEndChange={onEndChange} />;
  return (
    <TabEmptyState
      description={strings('controls.read_first')}
      actionButtonText={strings('controls.open_text')}
      onAction={() => links.open(url).then(() => onEndChange(true), fail)}
      twClassName={CENTRED}
    />
  );
}
