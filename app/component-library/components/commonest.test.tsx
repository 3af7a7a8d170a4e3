import { ThemeProvider } from '@nembra/design-system';
import { View } from 'react-native';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Avatar, AvatarVariant } from './Avatars/Avatar';
import { Button, ButtonSize, ButtonVariants } from './Buttons/Button';
import { ButtonIcon, ButtonIconSizes } from './Buttons/ButtonIcon';
import { CellBase } from './Cells/CellBase';
import { BaseInput } from './Form/BaseInput';
import { ListItemColumn, WidthType } from './List/ListItemColumn';
import { ListItemSelect } from './List/ListItemSelect';
import { PickerNetwork } from './Pickers/PickerNetwork';
import { KeyValueRow } from './Rows/KeyValueRow';
import { getFontFamily, Text, TextColor, TextVariant } from './Texts/Text';

const styleOf = (testId: string) => getComputedStyle(page.getByTestId(testId).element());

it('renders text with a semantic colour, any other colour, and the font of its weight', async () => {
  await render(
    <ThemeProvider theme="dark">
      <Text testID="role" color={TextColor.Error}>
        Role
      </Text>
      <Text testID="own" color="#010203" variant={TextVariant.BodySM} style={{ fontWeight: 'bold' }}>
        Own
      </Text>
    </ThemeProvider>,
  );
  expect(styleOf('role').color).toBe('rgb(255, 122, 133)');
  expect(styleOf('own').color).toBe('rgb(1, 2, 3)');
  expect(styleOf('own').fontFamily).toContain('Geist-SemiBold');
  expect(getFontFamily(TextVariant.HeadingMD)).toContain('Geist-SemiBold');
  expect(getFontFamily(TextVariant.BodyMD, 500, 'italic')).toContain('Geist-MediumItalic');
});

it('presses buttons of every variant, unless they are disabled or loading', async () => {
  const onPress = vi.fn();
  await render(
    <>
      {Object.values(ButtonVariants).flatMap((variant) => [
        <Button key={variant} variant={variant} label={variant} onPress={() => onPress(variant)} />,
        <Button key={`${variant}off`} variant={variant} label={`${variant} off`} isDisabled onPress={onPress} />,
        <Button key={`${variant}busy`} variant={variant} label={`${variant} busy`} loading onPress={onPress} />,
      ])}
      <ButtonIcon iconName="Close" accessibilityLabel="Close" size={ButtonIconSizes.Lg} onPress={() => onPress('x')} />
    </>,
  );
  for (const button of page.getByRole('button').all()) await button.click({ force: true });
  expect(onPress.mock.calls).toEqual([['Primary'], ['Secondary'], ['Link'], ['x']]);
  expect(page.getByRole('button', { name: 'Close' }).element().getBoundingClientRect().width).toBe(40);
});

it('gives a button the requested width and height', async () => {
  await render(
    <Button variant="Primary" label="Go" width={120} size={ButtonSize.Lg} onPress={() => undefined} testID="go" />,
  );
  const { width, height } = page.getByTestId('go').element().getBoundingClientRect();
  expect({ width, height }).toEqual({ width: 120, height: 56 });
});

it('gives the `Fill` column of a row the remaining width', async () => {
  await render(
    <View style={{ width: 380 }}>
      <ListItemSelect isSelected onPress={() => undefined}>
        <ListItemColumn>
          <Avatar variant={AvatarVariant.Account} accountAddress="0x01" size="40" />
        </ListItemColumn>
        <ListItemColumn widthType={WidthType.Fill}>
          <Text>Chosen</Text>
        </ListItemColumn>
      </ListItemSelect>
    </View>,
  );
  const [first, second] = page.getByTestId('listitemcolumn').all();
  expect(first!.element().getBoundingClientRect().width).toBe(40);
  expect(second!.element().getBoundingClientRect().width).toBe(380 - 40 - 16);
  expect(page.getByRole('radio', { checked: true }).elements()).toHaveLength(1);
});

it('shortens a long network name and keeps the arrow visible', async () => {
  await render(<PickerNetwork label={'A very long name '.repeat(9)} onPress={() => undefined} />);
  expect(page.getByTestId('pickernetwork-arrow').element().getBoundingClientRect().right).toBeLessThan(412);
});

it('accepts typed text, but not in a read-only field', async () => {
  const onChangeText = vi.fn();
  await render(
    <>
      <BaseInput testID="name" onChangeText={onChangeText} style={{ color: '#010203', borderColor: '#040506' }} />
      <BaseInput testID="read" value="fixed" isReadonly />
    </>,
  );
  await page.getByTestId('name').fill('Savings');
  expect(onChangeText).toHaveBeenLastCalledWith('Savings');
  expect(styleOf('name').color).toBe('rgb(1, 2, 3)');
  expect(page.getByTestId('read').element()).toHaveProperty('readOnly', true);
});

it('shows the texts of a cell and of a key-value row', async () => {
  await render(
    <>
      <CellBase
        avatarProps={{ variant: AvatarVariant.Network, name: 'Base' }}
        title="Everyday"
        secondaryText="0x3f8A"
        tagLabel="Imported"
      />
      <KeyValueRow field={{ label: { text: 'Network fee' } }} value={{ label: '$0.41', icon: { name: 'Gas' } }} />
    </>,
  );
  for (const text of ['Everyday', '0x3f8A', 'Imported', 'Network fee', '$0.41']) {
    await expect.element(page.getByText(text)).toBeVisible();
  }
});
