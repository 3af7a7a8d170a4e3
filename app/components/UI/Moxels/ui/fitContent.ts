import { isOfKind } from '@nembra/moxel-content';
import { getElementChildren, type MoxelElement } from '@nembra/moxel-sdk';
import { INVISIBLE_SIGNS } from '@nembra/primitives';

const MOST_ELEMENTS = 400;
const MOST_LETTERS = 20_000;
const LONGEST_TEXT = 4_000;
const LONGEST_LABEL = 200;

// The joiners and the emoji selector are part of emoji and of several scripts.
const KEPT = ['\n', '\u200c', '\u200d', '\ufe0f'];

/** Texts that are drawn and do not stand among the children. */
const LABELS = ['label', 'title', 'description', 'value', 'extra', 'tooltip', 'error', 'placeholder', 'alt'] as const;
/** Of these the value is no text to be read, or has to stay exact. */
const EXACT_VALUES = new Set([
  'Copyable',
  'Input',
  'AddressInput',
  'Dropdown',
  'Option',
  'RadioGroup',
  'Radio',
  'Selector',
  'SelectorOption',
  'AccountSelector',
  'AssetSelector',
  'DateTimePicker',
]);

/** Foreign words without signs that turn the text around, hide a part of it, or pile up beyond their line. */
export function toForeignText(text: string, longest = LONGEST_TEXT): string {
  const cut = text.length > longest ? `${text.slice(0, longest)}…` : text;
  return cut
    .replace(/\r\n/g, '\n')
    .replace(INVISIBLE_SIGNS, (sign) => (KEPT.includes(sign) ? sign : ''))
    .replace(/\n{3,}/g, '\n\n')
    .replace(/([\p{Mn}\p{Me}]{3})[\p{Mn}\p{Me}]+/gu, '$1');
}

/** As much of a content as a phone can draw, in clean words. */
export function fitContent(element: MoxelElement): { element: MoxelElement; isCut: boolean } {
  let elements = MOST_ELEMENTS;
  let letters = MOST_LETTERS;
  let isCut = false;

  const fitText = (text: string) => {
    const shown = toForeignText(text, Math.min(LONGEST_TEXT, Math.max(0, letters)));
    isCut ||= text.length > LONGEST_TEXT || text.length > letters;
    letters -= shown.length;
    return shown;
  };

  const shorten = (node: MoxelElement): MoxelElement => {
    elements -= 1;
    const props: Record<string, unknown> = { ...node.props };
    for (const name of LABELS) {
      const label = props[name];
      const isExact = name === 'value' && EXACT_VALUES.has(node.type);
      if (typeof label === 'string' && !isExact) props[name] = toForeignText(label, LONGEST_LABEL);
    }
    // A property that its element does not know may hold anything.
    if (isOfKind(node, 'Card') && typeof node.props.title !== 'string') props.title = shorten(node.props.title);
    if (isOfKind(node, 'Tooltip')) {
      const { content } = node.props;
      props.content = typeof content === 'string' ? fitText(content) : shorten(content);
    }
    if (node.props.children !== undefined) {
      const children: (MoxelElement | string)[] = [];
      for (const child of getElementChildren(node)) {
        if (elements <= 0 || letters <= 0) {
          isCut = true;
          break;
        }
        if (typeof child === 'string') elements -= 1;
        children.push(typeof child === 'string' ? fitText(child) : shorten(child));
      }
      props.children = children;
    }
    return { ...node, props } as MoxelElement;
  };

  const fitted = shorten(element);
  return { element: fitted, isCut };
}
