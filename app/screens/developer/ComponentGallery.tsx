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
  /** The name of the section that opens first. */
  initialSection?: string;
  initialTheme?: Theme;
  onBack?: () => void;
};

/** Every component in every variant, size and state, for a visual check. */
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
  // A whole screen handles Back itself, because it may contain a sheet.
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
        // The key makes each section start at its top, however far the list was scrolled.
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
