import { isOfKind } from '@nembra/moxel-content';
import { getElementChildren, type MoxelElement } from '@nembra/moxel-sdk';
import { INVISIBLE_SIGNS } from '@nembra/primitives';

const MOST_ELEMENTS = 400;
const MOST_LETTERS = 20_000;
const LONGEST_TEXT = 4_000;
const LONGEST_LABEL = 200;

// Joiners and the emoji variation selector are part of emoji and of several scripts.
const KEPT = ['\n', '\u200c', '\u200d', '\ufe0f'];

/** Props that contain visible text. */
const LABELS = ['label', 'title', 'description', 'value', 'extra', 'tooltip', 'error', 'placeholder', 'alt'] as const;
/** In these elements `value` is not visible text, or has to stay exact. */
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

/**
 * Removes characters from foreign text that reverse its direction, hide parts of it, or stack marks beyond the line.
 */
export function toForeignText(text: string, longest = LONGEST_TEXT): string {
  const cut = text.length > longest ? `${text.slice(0, longest)}…` : text;
  return cut
    .replace(/\r\n/g, '\n')
    .replace(INVISIBLE_SIGNS, (sign) => (KEPT.includes(sign) ? sign : ''))
    .replace(/\n{3,}/g, '\n\n')
    .replace(/([\p{Mn}\p{Me}]{3})[\p{Mn}\p{Me}]+/gu, '$1');
}

/** Limits the content to what a phone can render, and cleans its texts. */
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
    // Other elements may carry an unknown property of this name with any content.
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
