/*
 * Tells the user that no further tab fits and offers two ways on: cancel, which only closes the
 * dialog, or a second button that closes it and goes to the browser with the tabs view requested.
 */
import { Button, ButtonRow, Dialog } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { MAX_BROWSER_TABS } from '../constants';

export function MaxBrowserTabsModal() {
  const close = useCloseScreen();
  return (
    <Dialog
      title={strings('browser.max_tabs_title')}
      description={strings('browser.max_tabs_description', { count: MAX_BROWSER_TABS })}
      onDismiss={close}
    >
      <ButtonRow>
        <Button variant="secondary" size="lg" isFullWidth onPress={close}>
          {strings('controls.cancel')}
        </Button>
        <Button
          size="lg"
          isFullWidth
          onPress={() => {
            close();
            // No address is passed, because the aim is the list of tabs, not the loading of a
            // page.
            openInBrowser(undefined, { showTabsView: true });
          }}
        >
          {strings('browser.see_tabs')}
        </Button>
      </ButtonRow>
    </Dialog>
  );
}
