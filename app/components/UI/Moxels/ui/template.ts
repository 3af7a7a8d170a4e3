import type { FontWeight, TextColor, TextVariant } from '@nembra/design-system';
import type { MoxelElement } from '@nembra/moxel-sdk';
import type { strings } from '~/locales/i18n';

/** One component to draw, by its name in the table of `TemplateRenderer`. */
export type TemplateNode = {
  element: string;
  props?: Record<string, unknown>;
  children?: TemplateChild | TemplateChild[];
  /** Templates that the component gets as properties, drawn. */
  propComponents?: Record<string, TemplateNode | TemplateNode[]>;
  key?: string;
};
export type TemplateChild = TemplateNode | string;

/** What a mapper gets. It hands all but the element on to what stands inside. */
export type MapperParameters<Element extends MoxelElement = MoxelElement> = {
  element: Element;
  /** The form around. */
  form?: string;
  t: typeof strings;
  /** Whether the buttons below the content are drawn. */
  useFooter?: boolean;
  /** Closes the screen. */
  onCancel?: () => void;
  textColor?: TextColor;
  textVariant?: TextVariant;
  textFontWeight?: FontWeight;
  textSize?: 'sm' | 'md';
  isParentFlexRow?: boolean;
};
