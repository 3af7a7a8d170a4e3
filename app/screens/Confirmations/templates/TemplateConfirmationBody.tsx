/*
 * Draws a templated approval as a scrolling list of parts with up to two buttons below.
 * `getTemplateValues` turns the request into plain values, in which each part names its view as a
 * string; `findView` resolves that name against `VIEWS`, and the part's props are spread onto the
 * result. The titles and texts drawn here pass through `toVisibleText` first.
 */
import { Button, ButtonRow, Text, TextColor, TitleAlert, useTailwind } from '@nembra/design-system';
import type { ApprovalRequest } from '@nembra/primitives';
import type { ComponentType } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { toVisibleText } from '../signatures/toVisibleText';
import { SmartTransactionStatus } from '../smartTransactions/SmartTransactionStatus';
import { ConfirmationSelectorsIDs } from '../testIds';
import { getTemplateValues } from './templates';

/** The elements that a template may use. */
const VIEWS = {
  ResultTitle,
  ResultText,
  SmartTransactionStatus,
} as const satisfies Record<string, ComponentType<never>>;

export type TemplateConfirmationBodyProps = {
  approvalRequest: ApprovalRequest;
  onConfirm(): void;
  onCancel(): void;
};

export function TemplateConfirmationBody({ approvalRequest, onConfirm, onCancel }: TemplateConfirmationBodyProps) {
  const tw = useTailwind();
  // The template's own actions, if it returns some, take precedence over the two handed in here.
  const values = getTemplateValues(approvalRequest, strings, { onConfirm, onCancel });
  // A result hides only the cancel button and so keeps one button. The transaction status hides
  // both, and then the row is left out together with its padding.
  const { content = [], cancelText, confirmText, hideCancelButton, hideSubmitButton } = values;
  return (
    <>
      <ScrollView contentContainerStyle={tw('gap-3 px-6 pt-6')}>
        {content.map(({ key, element, props }) => {
          // Inside this callback, `View` is the part's own component and hides the one from React
          // Native.
          const View = findView(element);
          return <View key={key} {...props} />;
        })}
      </ScrollView>
      {hideCancelButton && hideSubmitButton ? null : (
        <View style={tw('px-6 pt-6')}>
          <ButtonRow>
            {hideCancelButton ? null : (
              <Button
                size="lg"
                variant="secondary"
                isFullWidth
                onPress={values.onCancel ?? onCancel}
                testID={ConfirmationSelectorsIDs.CANCEL_BUTTON}
              >
                {cancelText ?? strings('template_confirmation.cancel')}
              </Button>
            )}
            {hideSubmitButton ? null : (
              <Button
                size="lg"
                isFullWidth
                onPress={values.onConfirm ?? onConfirm}
                testID={ConfirmationSelectorsIDs.CONFIRM_BUTTON}
              >
                {confirmText ?? strings('template_confirmation.ok')}
              </Button>
            )}
          </ButtonRow>
        </View>
      )}
    </>
  );
}

/**
 * The own-property check also refuses names that every object inherits, such as `constructor`. The
 * cast drops the props' types, so a template must supply the props its view expects; an unknown
 * name throws while rendering.
 */
function findView(element: string): ComponentType<object> {
  if (!Object.hasOwn(VIEWS, element)) throw new Error(`No view is called ${element}`);
  return VIEWS[element as keyof typeof VIEWS] as ComponentType<object>;
}

function ResultTitle({ isError, title }: { isError: boolean; title: string }) {
  return <TitleAlert severity={isError ? 'danger' : 'success'} title={toVisibleText(title)} />;
}

function ResultText({ text }: { text: string }) {
  return <Text color={TextColor.TextAlternative}>{toVisibleText(text)}</Text>;
}
