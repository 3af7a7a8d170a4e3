/*
 * Turns an approval request into the values that the template sheet draws. `getTemplateValues`
 * picks the template by the approval's type, lets it build the values and refuses keys that are
 * not in `ALLOWED_KEYS`. Success and error share one template, which uses `toContent` to bring the
 * request's loose data into a uniform list of parts. The parts carry only names of views, so
 * nothing here depends on React.
 */
import { type ApprovalRequest, ApprovalTypes, type Json } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

/** A part of the body. `element` is the name of its view in `TemplateConfirmationBody`. */
export type ContentElement = { key: string; element: string; props: Record<string, unknown> };

export type TemplateValues = {
  cancelText?: string;
  confirmText?: string;
  content?: ContentElement[];
  hideCancelButton?: boolean;
  hideSubmitButton?: boolean;
  onCancel?: () => void;
  onConfirm?: () => void;
  loadingText?: string;
};

export type TemplateActions = { onConfirm(): void; onCancel?(): void };

export type Template = {
  getValues(request: ApprovalRequest, second: unknown, actions: TemplateActions, fourth?: unknown): TemplateValues;
};

const RESULT: Template = {
  getValues({ type, requestData }, _second, { onConfirm }) {
    const { title, message, error, header, footer } = requestData ?? {};
    const isError = type === ApprovalTypes.RESULT_ERROR;
    // A missing or null title falls back to the general one for the outcome.
    const heading = title ?? strings(isError ? 'template_confirmation.error' : 'template_confirmation.success');
    return {
      content: [
        ...toContent(header, 'header'),
        { key: 'title', element: 'ResultTitle', props: { isError, title: heading } },
        ...toContent(isError ? error : message, 'message'),
        ...toContent(footer, 'footer'),
      ],
      confirmText: strings('template_confirmation.ok'),
      hideCancelButton: true,
      onConfirm,
    };
  },
};

/**
 * Fills the status template's two button actions, which have no button to trigger them. The real
 * `onConfirm` travels in the props of its part instead.
 */
const doNothing = () => undefined;

/** Its view accepts the request itself, so it needs no button. */
const SMART_TRANSACTION_STATUS: Template = {
  getValues: ({ origin, requestState }, _second, { onConfirm }) => ({
    content: [
      {
        key: 'smart-transaction-status',
        element: 'SmartTransactionStatus',
        props: { requestState, origin, onConfirm },
      },
    ],
    onConfirm: doNothing,
    onCancel: doNothing,
    hideCancelButton: true,
    hideSubmitButton: true,
  }),
};

const TEMPLATES: Readonly<Record<string, Template>> = {
  [ApprovalTypes.RESULT_SUCCESS]: RESULT,
  [ApprovalTypes.RESULT_ERROR]: RESULT,
  [ApprovalTypes.SMART_TRANSACTION_STATUS]: SMART_TRANSACTION_STATUS,
};

/**
 * Follows the order of the entries in `TEMPLATES`, so a new template is accepted by the sheet
 * without a second list.
 */
export const TEMPLATED_CONFIRMATION_APPROVAL_TYPES: readonly string[] = Object.keys(TEMPLATES);

/**
 * `satisfies` refuses a name that is not in `TemplateValues`, but does not notice one that is left
 * out. A key added to the type must be added here too, or a template that returns it will throw.
 */
const ALLOWED_KEYS: readonly string[] = [
  'cancelText',
  'confirmText',
  'content',
  'hideCancelButton',
  'hideSubmitButton',
  'onCancel',
  'onConfirm',
  'loadingText',
] satisfies (keyof TemplateValues)[];

/** Returns the content of the approval's template. Throws for an approval without one. */
export function getTemplateValues(
  approvalRequest: ApprovalRequest,
  second: unknown,
  actions: TemplateActions,
  fourth?: unknown,
  templates = TEMPLATES,
): TemplateValues {
  const { type } = approvalRequest;
  // The own-property check makes a type such as `constructor` end in the error below instead of
  // finding an inherited function.
  const template = Object.hasOwn(templates, type) ? templates[type] : undefined;
  if (!template) throw new Error(`APPROVAL_TYPE: '${type}' is not specified in approval templates`);
  const values = template.getValues(approvalRequest, second, actions, fourth);
  const extraneous = Object.keys(values).filter((key) => !ALLOWED_KEYS.includes(key));
  if (extraneous.length > 0) {
    throw new Error(
      `Received extraneous keys from ${type}.getValues. These keys are not passed to the confirmation page: ${extraneous}`,
    );
  }
  return values;
}

/** Accepts a text, or a list of texts and of elements that name their view. */
function toContent(given: Json | undefined, place: string): ContentElement[] {
  // Wrapping and flattening once treats a single piece and a list alike: 'Hi' for `message` gives
  // one part with the key `message-0`, ['a', 'b'] gives `message-0` and `message-1`, and null or
  // undefined gives none.
  return [given ?? []].flat().map((piece, index) => {
    const key = `${place}-${index}`;
    const isPiece = typeof piece === 'object' && piece !== null && 'element' in piece;
    if (!isPiece) return { key, element: 'ResultText', props: { text: String(piece) } };
    // The name is not checked here; `findView` in the body throws if no view has it.
    return { key, element: String(piece.element), props: (piece.props ?? {}) as ContentElement['props'] };
  });
}
