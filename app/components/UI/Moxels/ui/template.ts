import type { FontWeight, TextColor, TextVariant } from '@nembra/design-system';
import type { MoxelElement } from '@nembra/moxel-sdk';
import type { strings } from '~/locales/i18n';

/** A component to render, by its name in the table of `TemplateRenderer`. */
export type TemplateNode = {
  element: string;
  props?: Record<string, unknown>;
  children?: TemplateChild | TemplateChild[];
  /** Templates that are rendered and passed as props. */
  propComponents?: Record<string, TemplateNode | TemplateNode[]>;
  key?: string;
};
export type TemplateChild = TemplateNode | string;

/** Input of a mapper. It passes everything except the element on to nested mappers. */
export type MapperParameters<Element extends MoxelElement = MoxelElement> = {
  element: Element;
  /** Name of the surrounding form. */
  form?: string;
  t: typeof strings;
  /** Whether the footer buttons are rendered. */
  useFooter?: boolean;
  /** Closes the screen. */
  onCancel?: () => void;
  textColor?: TextColor;
  textVariant?: TextVariant;
  textFontWeight?: FontWeight;
  textSize?: 'sm' | 'md';
  isParentFlexRow?: boolean;
};
