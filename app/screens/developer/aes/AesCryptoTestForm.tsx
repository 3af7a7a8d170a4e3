/*
 * Runs encryption in separate steps, so that each intermediate value can be seen, edited and
 * copied. Every button takes its input from the shared fields and writes its result into the field
 * of the same name, where the next step reads it. A full pass makes the salt, the key and the
 * record, and then decrypts the record back into the text. A failed step leaves the fields as they
 * were and shows its message below its own field.
 */
import { Button, HelpText, Input, Screen, useTailwind } from '@nembra/design-system';
import { toErrorMessage } from '@nembra/primitives';
import type { EncryptedRecord } from '@nembra/vault-encryptor';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { encryptorFactory } from '~/core/Encryptor';
import { strings } from '~/locales/i18n';
import { AesCryptoTestFormSelectorsIDs as ids } from '../testIds';
import { ClipboardText } from './ClipboardText';

/**
 * Sets the order on the screen. A name that is also in OPERATIONS gets a button; the password has
 * none, because it can only be typed.
 */
const FIELDS = ['password', 'salt', 'key', 'text', 'record'] as const;
type Field = (typeof FIELDS)[number];

const encryptor = () => encryptorFactory();

/** The operation that each button runs on the fields. */
const OPERATIONS: Record<string, (fields: Record<Field, string>) => Promise<string> | string> = {
  salt: () => encryptor().generateSalt(),
  // Needs a password and a salt. The derived key is exported to a string, because the fields hold
  // only text; the later steps import it again.
  key: async ({ password, salt }) => encryptor().exportKey(await encryptor().keyFromPassword(password, salt, true)),
  // The encrypted record is an object, so it is kept as JSON, which the text step parses again.
  record: async ({ key, text }) =>
    JSON.stringify(await encryptor().encryptWithKey(await encryptor().importKey(key), text)),
  // Fails if the record field is not valid JSON or the key does not fit; run shows either failure.
  text: async ({ key, record }) =>
    String(await encryptor().decryptWithKey(await encryptor().importKey(key), JSON.parse(record) as EncryptedRecord)),
};

/** Runs the vault's encryption step by step. Never enter a real phrase or key here. */
export function AesCryptoTestForm() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const [fields, setFields] = useState<Record<Field, string>>({
    password: '',
    salt: '',
    key: '',
    text: '',
    record: '',
  });
  // Holds only the latest result or failure, and "of" names the field below which it appears. A
  // new step therefore removes the message of the one before.
  const [outcome, setOutcome] = useState<{ of: string; text?: string; failure?: string }>();

  async function run(name: string): Promise<void> {
    try {
      // The await inside the try catches a rejected promise as well as an error thrown at once.
      // The step works with the fields as they were when the button was pressed.
      const text = await OPERATIONS[name]!(fields);
      // Starts from the latest fields, so that what the user typed elsewhere during a slow key
      // derivation is kept.
      setFields((latest) => ({ ...latest, [name]: text }));
      setOutcome({ of: name, text });
    } catch (error) {
      setOutcome({ of: name, failure: toErrorMessage(error) });
    }
  }

  return (
    <Screen testID={ids.CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
      <PageTitle title={strings('developer.aes_title')} />
      <View style={tw('gap-6')}>
        {FIELDS.map((name) => (
          <View key={name} style={tw('gap-3')}>
            <Input
              value={fields[name]}
              onChangeText={(text) => setFields((latest) => ({ ...latest, [name]: text }))}
              placeholder={strings(`developer.aes.${name}`)}
              accessibilityLabel={strings(`developer.aes.${name}`)}
              autoCapitalize="none"
              autoCorrect={false}
              testID={ids.getInput(name)}
            />
            {OPERATIONS[name] ? (
              <Button isFullWidth variant="secondary" onPress={() => run(name)} testID={ids.getButton(name)}>
                {strings(`developer.aes.make_${name}` as 'developer.aes.make_salt')}
              </Button>
            ) : null}
            {outcome?.of === name && outcome.failure ? <HelpText severity="danger">{outcome.failure}</HelpText> : null}
            {outcome?.of === name && outcome.text ? (
              <ClipboardText text={outcome.text} testID={ids.getResult(name)} />
            ) : null}
          </View>
        ))}
      </View>
    </Screen>
  );
}
