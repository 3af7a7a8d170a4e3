import { Button, Input, Label, Screen, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { AddBookmarkViewSelectorsIDs as IDs } from './testIds';

const MAX_NAME_LENGTH = 100;

/** Lets the user name a page before it is added to the favorites. */
export function AddBookmark() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { title, url, onAddBookmark } = useParams<RouteParams['AddBookmark']>();
  const [name, setName] = useState(title);
  const save = () => {
    onAddBookmark({ name: name.trim(), url });
    goBack();
  };
  return (
    <Screen
      testID={IDs.CONTAINER}
      title={strings('browser.add_bookmark')}
      onBack={goBack}
      footer={
        <View style={tw('flex-row gap-3')}>
          <View style={tw('flex-1')}>
            <Button variant="secondary" size="lg" isFullWidth onPress={goBack} testID={IDs.CANCEL_BUTTON}>
              {strings('controls.cancel')}
            </Button>
          </View>
          <View style={tw('flex-1')}>
            <Button size="lg" isFullWidth onPress={save} testID={IDs.CONFIRM_BUTTON}>
              {strings('browser.save_bookmark')}
            </Button>
          </View>
        </View>
      }
    >
      <Label>{strings('browser.bookmark_name')}</Label>
      <Input
        value={name}
        onChangeText={setName}
        accessibilityLabel={strings('browser.bookmark_name')}
        maxLength={MAX_NAME_LENGTH}
        autoFocus
        selectTextOnFocus
        onSubmitEditing={save}
        twClassName="mt-2"
        testID={IDs.BOOKMARK_TITLE}
      />
      <Text color={TextColor.TextAlternative} twClassName="mt-4" testID={IDs.URL_TEXT}>
        {url}
      </Text>
    </Screen>
  );
}
