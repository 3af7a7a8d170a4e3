/*
 * Shows a text in a box with a copy button, shortened at first if it is long. A sensitive text
 * starts as a cover that a press removes; after that nothing hides it again while the component
 * stays mounted. Shortening concerns the display only: the button copies the text as given.
 */
import {
  CopyButton,
  IconColor,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';
import { toForeignText } from '../fitContent';

/**
 * Also decides whether the button for more text appears: 160 characters get none, 161 do.
 */
const LONGEST_SHORT_FORM = 160;

export function MoxelUICopyable({ text, sensitive = false }: { text: string; sensitive?: boolean }) {
  const tw = useTailwind();
  const [isRevealed, setIsRevealed] = useState(!sensitive);
  const [isWhole, setIsWhole] = useState(false);
  // This return must stay below the hooks, since React needs the same hooks in the same order on
  // every render.
  if (!isRevealed) {
    return (
      <Touchable
        onPress={() => setIsRevealed(true)}
        style={tw('min-h-14 w-full items-center justify-center rounded-lg bg-muted p-3')}
      >
        <Text color={TextColor.TextAlternative}>{strings('moxels.reveal')}</Text>
      </Touchable>
    );
  }
  const shown = toForeignText(text, isWhole ? undefined : LONGEST_SHORT_FORM);
  // A sensitive text is copied with setStringExpire instead of setString, and is drawn in the
  // error colours.
  return (
    <View style={tw('w-full rounded-lg p-3', sensitive ? 'bg-error-muted' : 'bg-muted')}>
      <View style={tw('flex-row items-start gap-2')}>
        <Text
          variant={TextVariant.BodySm}
          color={sensitive ? TextColor.ErrorDefault : TextColor.TextAlternative}
          style={{ flex: 1, minWidth: 0 }}
        >
          {shown}
        </Text>
        <CopyButton
          copyText={text}
          onCopy={(copied) => (sensitive ? ClipboardHelper.setStringExpire(copied) : ClipboardHelper.setString(copied))}
          accessibilityLabel={strings('moxels.copy')}
          size="sm"
          iconColor={sensitive ? IconColor.ErrorDefault : undefined}
        />
      </View>
      {text.length > LONGEST_SHORT_FORM ? (
        <View style={tw('items-end')}>
          <TextButton onPress={() => setIsWhole(!isWhole)}>
            {strings(isWhole ? 'moxels.less' : 'moxels.more')}
          </TextButton>
        </View>
      ) : null}
    </View>
  );
}
