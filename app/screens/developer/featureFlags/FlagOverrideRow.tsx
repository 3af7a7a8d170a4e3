/*
 * Shows one flag, whose name opens and closes a JSON editor. The switch reports a change at once,
 * while the editor keeps a draft until it is saved as valid JSON. The row never changes the flag
 * itself: it calls onChange or onReset, and the new value comes back through the flag prop.
 */
import { Button, ButtonRow, HelpText, Input, Switch, TextButton, useTailwind } from '@nembra/design-system';
import type { Json } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { FeatureFlagOverrideSelectorsIDs as ids } from '../testIds';
import { type FeatureFlagEntry, isBooleanFlag, isFlagOn, withFlag } from './featureFlagList';

/**
 * onChange gets the complete new value of the flag, also from the switch, where withFlag builds
 * it.
 */
export type FlagOverrideRowProps = { flag: FeatureFlagEntry; onChange(value: Json): void; onReset(): void };

/** A flag with a switch if it is boolean, and an editable JSON value for everything else. */
export function FlagOverrideRow({ flag, onChange, onReset }: FlagOverrideRowProps) {
  const tw = useTailwind();
  // Undefined means that the editor is closed; an empty string is an open editor without text. The
  // draft is filled when the editor opens, so a later change of the flag does not overwrite what
  // is being typed.
  const [draft, setDraft] = useState<string>();
  const [isRefused, setIsRefused] = useState(false);

  function save(): void {
    let value: Json;
    try {
      // An empty draft is not JSON and is refused. A string needs its quotes: "red" with them is
      // saved, but the bare word red is refused.
      value = JSON.parse(draft ?? '');
    } catch {
      setIsRefused(true);
      return;
    }
    // Stands outside the try, so that an error from the caller is not shown as invalid JSON.
    onChange(value);
    edit(undefined);
  }
  // Opens, updates or closes the editor. Each of these removes the refusal, so the error message
  // disappears with the next typed character.
  function edit(text: string | undefined): void {
    setDraft(text);
    setIsRefused(false);
  }

  return (
    <View style={tw('gap-2')} testID={ids.getRow(flag.name)}>
      <View style={tw('flex-row items-center justify-between gap-3')}>
        <TextButton
          onPress={() => edit(draft === undefined ? JSON.stringify(flag.value) : undefined)}
          testID={ids.getEdit(flag.name)}
        >
          {flag.name}
        </TextButton>
        {isBooleanFlag(flag) ? (
          <Switch
            accessibilityLabel={flag.name}
            isOn={isFlagOn(flag)}
            onValueChange={(isOn) => onChange(withFlag(flag, isOn))}
          />
        ) : null}
      </View>
      {flag.isOverridden ? (
        <TextButton twClassName="self-start" onPress={onReset}>
          {strings('developer.flags_reset')}
        </TextButton>
      ) : null}
      {draft === undefined ? null : (
        <>
          <Input
            value={draft}
            onChangeText={edit}
            isError={isRefused}
            accessibilityLabel={flag.name}
            autoCapitalize="none"
            autoCorrect={false}
            testID={ids.VALUE_INPUT}
          />
          {isRefused ? <HelpText severity="danger">{strings('developer.flags_no_json')}</HelpText> : null}
          <ButtonRow>
            <Button isFullWidth variant="secondary" size="md" onPress={() => edit(undefined)}>
              {strings('controls.cancel')}
            </Button>
            <Button isFullWidth size="md" onPress={save} testID={ids.SAVE_BUTTON}>
              {strings('app_settings.network_save')}
            </Button>
          </ButtonRow>
        </>
      )}
    </View>
  );
}
