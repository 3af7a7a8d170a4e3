import { DesignSystemProvider, Theme } from '@nembra/design-system';
import { registerRootComponent } from 'expo';
import { ComponentGallery } from '~/screens/developer';

// In a browser `#Rows/dark` opens a section in a theme, so that pictures can be taken of each.
const [section, theme] = decodeURIComponent(globalThis.location?.hash.slice(1) ?? '').split('/');

/** The component gallery as an app of its own: it needs no wallet, and no wallet carries this entry. */
function Gallery() {
  return (
    <DesignSystemProvider themeSetting="os">
      <ComponentGallery
        initialSection={section || undefined}
        initialTheme={theme === Theme.Dark || theme === Theme.Light ? theme : undefined}
      />
    </DesignSystemProvider>
  );
}

registerRootComponent(Gallery);
