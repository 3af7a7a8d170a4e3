/*
 * Turns text-like Moxel elements into template nodes, plain data that names an element with its
 * props and children. `text` settles colour, variant and size and hands them down through the
 * parameters, so the mappers for nested elements can take over the style around them. Those with
 * nested content call `mapTextToTemplate` again for their own children, so nesting is followed to
 * its full depth.
 */
import { FontStyle, FontWeight, IconColor, IconName, IconSize, TextColor, TextVariant } from '@nembra/design-system';
import { isOfKind } from '@nembra/moxel-content';
import { getElementChildren, type MoxelElement } from '@nembra/moxel-sdk';
import type { MapperParameters, TemplateChild, TemplateNode } from './template';

const COLORS: Readonly<Record<string, TextColor>> = {
  default: TextColor.TextDefault,
  alternative: TextColor.TextAlternative,
  // The theme's muted colour has too little contrast for text.
  muted: TextColor.TextAlternative,
  error: TextColor.ErrorDefault,
  success: TextColor.SuccessDefault,
  warning: TextColor.WarningDefault,
};
const ICON_COLORS: Readonly<Record<string, IconColor>> = {
  muted: IconColor.IconMuted,
  primary: IconColor.PrimaryDefault,
  error: IconColor.ErrorDefault,
  warning: IconColor.WarningDefault,
  success: IconColor.SuccessDefault,
};
const WEIGHTS = { regular: FontWeight.Regular, medium: FontWeight.Medium, bold: FontWeight.Bold };
const ALIGNMENTS = { start: 'left', center: 'center', end: 'right' };

type OfKind<Kind extends MoxelElement['type']> = MapperParameters<MoxelElement<Kind>>;

/** Plain strings keep the style of the surrounding text. */
export function mapTextToTemplate(
  children: readonly (MoxelElement | string)[],
  parameters: Omit<MapperParameters, 'element'>,
): TemplateChild[] {
  // Position serves as the key, so elements keep it only while the order of the children stays the
  // same. Strings need none.
  return children.map((child, index) => {
    if (typeof child === 'string') return child;
    return { key: `${index}`, ...mapTextElement({ ...parameters, element: child }) };
  });
}

/**
 * `element` is repeated in each call because the check narrows only the local variable, not the
 * type of `parameters`. Any other kind ends as an empty text, without an error.
 */
function mapTextElement(parameters: MapperParameters): TemplateNode {
  const { element } = parameters;
  if (isOfKind(element, 'Bold')) return bold({ ...parameters, element });
  if (isOfKind(element, 'Italic')) return italic({ ...parameters, element });
  if (isOfKind(element, 'Link')) return link({ ...parameters, element });
  if (isOfKind(element, 'Icon')) return icon({ ...parameters, element });
  return { element: 'Text' };
}

export function text(parameters: OfKind<'Text'>): TemplateNode {
  const { element, textColor } = parameters;
  const { color, size, fontWeight, alignment } = element.props;
  // The element's own colour wins, then the inherited one, then the default. A name missing from
  // the table counts as no colour.
  const own = {
    textColor: (color && COLORS[color]) ?? textColor ?? TextColor.TextDefault,
    textVariant: size === 'sm' ? TextVariant.BodySm : TextVariant.BodyMd,
    textSize: size,
  };
  // `own` is spread last for the children, or the style from further out would win over this
  // element's.
  return {
    element: 'Text',
    props: {
      color: own.textColor,
      variant: own.textVariant,
      ...(fontWeight && { fontWeight: WEIGHTS[fontWeight] }),
      // An address has no spaces to break at, and would overflow its row.
      style: { maxWidth: '100%', ...(alignment && { textAlign: ALIGNMENTS[alignment] }) },
    },
    children: mapTextToTemplate(getElementChildren(element), { ...parameters, ...own }),
  };
}

/**
 * Children are passed on unmapped, which relies on a heading holding nothing but strings.
 */
export function heading({ element }: OfKind<'Heading'>): TemplateNode {
  return {
    element: 'Text',
    props: { variant: generateSize(element.props.size), accessibilityRole: 'header' },
    children: getElementChildren(element) as string[],
  };
}

/**
 * Both a small and a missing size give `HeadingSm`.
 */
export function generateSize(size: MoxelElement<'Heading'>['props']['size']): TextVariant {
  if (size === 'lg') return TextVariant.HeadingLg;
  return size === 'md' ? TextVariant.HeadingMd : TextVariant.HeadingSm;
}

/**
 * The weight is also handed down, so italic text or a link inside bold text stays bold.
 */
export function bold(parameters: OfKind<'Bold'>): TemplateNode {
  const { element, textColor, textVariant = TextVariant.BodyMd } = parameters;
  return {
    element: 'Text',
    props: { variant: textVariant, color: textColor, fontWeight: FontWeight.Bold },
    children: mapTextToTemplate(getElementChildren(element), { ...parameters, textFontWeight: FontWeight.Bold }),
  };
}

export function italic(parameters: OfKind<'Italic'>): TemplateNode {
  const { element, textColor, textVariant = TextVariant.BodyMd, textFontWeight } = parameters;
  return {
    element: 'Text',
    props: { variant: textVariant, color: textColor, fontWeight: textFontWeight, fontStyle: FontStyle.Italic },
    children: mapTextToTemplate(getElementChildren(element), parameters),
  };
}

export function link(parameters: OfKind<'Link'>): TemplateNode {
  const { element, textVariant, textFontWeight } = parameters;
  // `icon` ignores the inherited text colour, so icons directly inside a link are given the link's
  // colour here, on a copy that leaves the element unchanged.
  const children = getElementChildren(element).map((child) =>
    typeof child === 'object' && isOfKind(child, 'Icon')
      ? { ...child, props: { ...child.props, color: 'primary' as const } }
      : child,
  );
  // `text` sets `textVariant` for its children, so a defined value marks a link within running
  // text.
  return {
    element: 'MoxelUILink',
    props: { href: element.props.href, isInline: textVariant !== undefined, textVariant, textFontWeight },
    children: mapTextToTemplate(children, { ...parameters, textColor: TextColor.PrimaryDefault }),
  };
}

export function icon({ element, textSize }: OfKind<'Icon'>): TemplateNode {
  const { name, color, size } = element.props;
  // 'arrow-right' becomes 'ArrowRight'. A name that `IconName` lacks is shown as the danger icon.
  const wanted = name
    .split('-')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join('');
  return {
    element: 'MoxelUIIcon',
    props: {
      name: Object.hasOwn(IconName, wanted) ? wanted : IconName.Danger,
      color: (color && ICON_COLORS[color]) ?? IconColor.IconDefault,
      size: (size ?? textSize) === 'md' ? IconSize.Md : IconSize.Sm,
    },
  };
}
