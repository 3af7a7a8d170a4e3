import {
  AppThemeKey,
  ButtonIcon,
  HeaderStandard,
  ListItem,
  ListItemVariant,
  Screen,
  type Theme,
  ThemeProvider,
  useTheme,
  useWayOut,
} from '@nembra/design-system';
import { useState } from 'react';
import { type GallerySection, gallerySections } from './gallery/sections';

export type ComponentGalleryProps = {
  sections?: readonly GallerySection[];
  /** The name of the section to open with. */
  initialSection?: string;
  initialTheme?: Theme;
  onBack?: () => void;
};

/** Every component in every variant, size and state, so that one look finds what is off. */
export function ComponentGallery({
  sections = gallerySections,
  initialSection,
  initialTheme,
  onBack,
}: ComponentGalleryProps) {
  const { themeAppearance } = useTheme();
  const [theme, setTheme] = useState<Theme>(initialTheme ?? themeAppearance);
  const isDark = theme === AppThemeKey.dark;
  const [name, setName] = useState(initialSection);
  const section = sections.find((one) => one.name === name);

  const leave = () => setName(undefined);
  // A whole screen may hold a sheet, whose way out this must not be.
  useWayOut({ isOpen: section !== undefined && 'Section' in section, onLeave: leave });

  if (section && 'Whole' in section) {
    return (
      <ThemeProvider theme={theme}>
        <section.Whole onBack={leave} />
      </ThemeProvider>
    );
  }
  return (
    <ThemeProvider theme={theme}>
      <Screen
        // Each section starts at its top, however far the list of them was scrolled.
        key={name}
        testID="component-gallery"
        header={
          <HeaderStandard
            title={section?.name ?? 'Components'}
            onBack={section ? leave : onBack}
            endAccessory={
              <ButtonIcon
                iconName="AfterHours"
                accessibilityLabel={isDark ? 'Show it light' : 'Show it dark'}
                onPress={() => setTheme(isDark ? AppThemeKey.light : AppThemeKey.dark)}
                twClassName="-mr-2"
              />
            }
          />
        }
      >
        {section ? (
          <section.Section />
        ) : (
          sections.map((one) => (
            <ListItem
              key={one.name}
              variant={ListItemVariant.OneLine}
              title={one.name}
              onPress={() => setName(one.name)}
            />
          ))
        )}
      </Screen>
    </ThemeProvider>
  );
}
