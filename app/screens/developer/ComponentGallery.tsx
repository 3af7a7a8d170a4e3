import {
  AppThemeKey,
  HeaderStandard,
  ListItem,
  ListItemVariant,
  Screen,
  SegmentedControl,
  type Theme,
  ThemeProvider,
  useTheme,
} from '@nembra/design-system';
import { useState } from 'react';
import { gallerySections } from './gallery/sections';

export type ComponentGalleryProps = {
  /** The name of the section to open with. */
  initialSection?: string;
  initialTheme?: Theme;
  onBack?: () => void;
};

/** Every component in every variant, size and state, so that one look finds what is off. */
export function ComponentGallery({ initialSection, initialTheme, onBack }: ComponentGalleryProps) {
  const { themeAppearance } = useTheme();
  const [theme, setTheme] = useState<Theme>(initialTheme ?? themeAppearance);
  const [name, setName] = useState(initialSection);
  const section = gallerySections.find((one) => one.name === name);

  const leave = () => setName(undefined);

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
        testID="component-gallery"
        header={
          <HeaderStandard
            title={section?.name ?? 'Components'}
            onBack={section ? leave : onBack}
            endAccessory={
              <SegmentedControl
                size="sm"
                accessibilityLabel="Theme"
                twClassName="w-36"
                value={theme}
                onChange={setTheme}
                options={[
                  { value: AppThemeKey.light, label: 'Light' },
                  { value: AppThemeKey.dark, label: 'Dark' },
                ]}
              />
            }
          />
        }
      >
        {section ? (
          <section.Section />
        ) : (
          gallerySections.map((one) => (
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
