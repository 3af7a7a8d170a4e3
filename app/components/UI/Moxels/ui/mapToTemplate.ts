/*
 * Translates a tree of Moxel elements into a tree of template nodes that name the app's
 * components. mapToTemplate picks a mapper by the element's type, and mappers of nested content
 * call it again for their children, so the recursion follows the tree. The parameters travel
 * downwards as copies: a parent can change the form, the flex direction or the text style for its
 * descendants without affecting its siblings. Content that a component takes as a prop goes into
 * propComponents, as a node that is already mapped.
 */
import {
  BoxAlignItems,
  BoxBackgroundColor,
  BoxFlexDirection,
  BoxJustifyContent,
  FontWeight,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { isOfKind } from '@nembra/moxel-content';
import { type ElementKind, getElementChildren, type MoxelElement, Text } from '@nembra/moxel-sdk';
import {
  accountSelector,
  addressInput,
  assetSelector,
  checkbox,
  dateTimePicker,
  dropdown,
  input,
  listOptions,
  radioGroup,
} from './inputMappers';
import type { MapperParameters, TemplateNode } from './template';
import { bold, heading, icon, italic, link, mapTextToTemplate, text } from './textMappers';

/**
 * Ties each mapper to the props of its own element kind, so reading a prop that the kind lacks is
 * a type error.
 */
type Mapper<Kind extends ElementKind> = (parameters: MapperParameters<MoxelElement<Kind>>) => TemplateNode;

const ALIGNMENTS = {
  start: BoxJustifyContent.Start,
  center: BoxJustifyContent.Center,
  end: BoxJustifyContent.End,
  'space-between': BoxJustifyContent.Between,
  'space-around': BoxJustifyContent.Around,
};
const CROSS_ALIGNMENTS = { start: BoxAlignItems.Start, center: BoxAlignItems.Center, end: BoxAlignItems.End };

/** In units of 4 points. */
const GAP = 2;

/** Maps a Moxel's element to one of the app's components, with only the props that it may set. */
export function mapToTemplate(parameters: MapperParameters): TemplateNode {
  const { element } = parameters;
  // Each mapper accepts just its own kind, and TypeScript cannot link the looked-up mapper to this
  // element. The casts bridge that, and they hold as long as each key in MAPPERS has the mapper of
  // the same kind.
  const map = (MAPPERS as Partial<Record<ElementKind, (given: never) => TemplateNode>>)[element.type];
  // An element that is valid only inside a certain parent renders nothing elsewhere.
  return map ? map(parameters as never) : { element: 'Box' };
}

/**
 * A plain string is wrapped in a Text element, so it takes the same path as written Text. The
 * index is the key, but it comes before the spread: a node with a key of its own, such as a
 * footer, keeps that one.
 */
function mapChildren(element: MoxelElement, parameters: MapperParameters): TemplateNode[] {
  return getElementChildren(element).map((child, index) => ({
    key: `${index}`,
    ...mapToTemplate({ ...parameters, element: typeof child === 'string' ? Text({ children: child }) : child }),
  }));
}

/**
 * Without a direction the children form a column, and without an alignment they begin at the
 * start. `center` wins over crossAlignment. If neither is given, alignItems stays undefined and
 * Box decides. The gap of 2 is 8 points.
 */
function layOut({ direction, alignment, crossAlignment, center }: MoxelElement<'Box'>['props']) {
  return {
    flexDirection: direction === 'horizontal' ? BoxFlexDirection.Row : BoxFlexDirection.Column,
    justifyContent: ALIGNMENTS[alignment ?? 'start'],
    alignItems: center ? BoxAlignItems.Center : crossAlignment && CROSS_ALIGNMENTS[crossAlignment],
    gap: GAP,
  };
}

const box: Mapper<'Box'> = (parameters) => ({
  element: 'Box',
  props: layOut(parameters.element.props),
  children: mapLaidOut(parameters),
});

function mapLaidOut(parameters: MapperParameters<MoxelElement<'Box' | 'Section' | 'CollapsibleSection'>>) {
  // Set anew by each laid-out element, so a vertical Box inside a horizontal one gives its own
  // children false again. Elements such as Form pass the value on unchanged.
  const isParentFlexRow = parameters.element.props.direction === 'horizontal';
  return mapChildren(parameters.element, { ...parameters, isParentFlexRow });
}

const section: Mapper<'Section'> = (parameters) => ({
  element: 'Box',
  props: {
    ...layOut(parameters.element.props),
    padding: 4,
    backgroundColor: BoxBackgroundColor.BackgroundSection,
    style: { borderRadius: 8 },
  },
  children: mapLaidOut(parameters),
});

/**
 * The layout props travel next to the label. The component separates them and applies them to the
 * Box around its children.
 */
const collapsibleSection: Mapper<'CollapsibleSection'> = (parameters) => {
  const { label, isLoading, isExpanded } = parameters.element.props;
  return {
    element: 'MoxelUICollapsibleSection',
    props: { ...layOut(parameters.element.props), label, isLoading, isExpanded },
    children: mapLaidOut(parameters),
  };
};

const form: Mapper<'Form'> = (parameters) => ({
  element: 'Box',
  props: { flexDirection: BoxFlexDirection.Column, gap: GAP },
  children: mapChildren(parameters.element, {
    ...parameters,
    form: parameters.form ?? parameters.element.props.name,
  }),
});

const field: Mapper<'Field'> = (parameters) => {
  const { label, error } = parameters.element.props;
  return { element: 'MoxelUIField', props: { label, error }, children: mapChildren(parameters.element, parameters) };
};

/**
 * Translates a row's variant into a text colour of the SDK, where 'critical' is called 'error'.
 */
const ROW_COLORS = { critical: 'error', warning: 'warning', default: 'default' } as const;

const row: Mapper<'Row'> = (parameters) => {
  const { label, variant, tooltip } = parameters.element.props;
  const children = getElementChildren(parameters.element).map((child, index) => {
    const element = typeof child === 'string' ? Text({ children: child }) : child;
    // The variant colours just direct Text children without a colour of their own. In a critical
    // row the string 'Failed' becomes a Text with the colour 'error', while a Text with its own
    // colour, or an Address, stays as it is.
    const isPlain = variant && isOfKind(element, 'Text') && !element.props.color;
    // Works on a copy, so the Moxel's own element is not changed by rendering it.
    const colored = isPlain ? { ...element, props: { ...element.props, color: ROW_COLORS[variant] } } : element;
    return { key: `${index}`, ...mapToTemplate({ ...parameters, element: colored as MoxelElement }) };
  });
  return { element: 'MoxelUIInfoRow', props: { label, variant, tooltip }, children };
};

/**
 * The extra text goes to the left, where it is drawn muted, and the main value to the right.
 */
const value: Mapper<'Value'> = ({ element }) => ({
  element: 'ConfirmInfoRowValueDouble',
  props: { left: element.props.extra, right: element.props.value },
});

const card: Mapper<'Card'> = (parameters) => {
  const { title, image: source, description, value: amount, extra } = parameters.element.props;
  const props = { image: source, description, value: amount, extra };
  // A string title can be passed directly. An element has to be mapped first, so it goes through
  // propComponents.
  if (typeof title === 'string') return { element: 'MoxelUICard', props: { ...props, title } };
  return {
    element: 'MoxelUICard',
    props,
    propComponents: { title: mapToTemplate({ ...parameters, element: title }) },
  };
};

const button: Mapper<'Button'> = (parameters) => {
  const { element } = parameters;
  const { type, variant, name, disabled, loading = false, size } = element.props;
  // The style is used twice: as props of the button and as parameters for its text, so that both
  // agree. Being disabled comes before the variant, so a disabled destructive button is muted and
  // not red.
  const style = {
    textColor: disabled
      ? TextColor.TextMuted
      : variant === 'destructive'
        ? TextColor.ErrorDefault
        : TextColor.PrimaryDefault,
    textVariant: size === 'sm' ? TextVariant.BodySm : TextVariant.BodyMd,
    textFontWeight: FontWeight.Medium,
  };
  // A button may name the form it belongs to, and that name wins over the form around it.
  return {
    element: 'MoxelUIButton',
    props: { type, form: element.props.form ?? parameters.form, variant, name, disabled, loading, ...style },
    children: mapTextToTemplate(getElementChildren(element), { ...parameters, ...style }),
  };
};

/**
 * The severity has to match the names that MoxelUIBanner knows: 'danger' becomes 'Error', and
 * 'warning' becomes 'Warning'. An empty title becomes null, so that the banner shows none.
 */
const banner: Mapper<'Banner'> = (parameters) => {
  const { title, severity } = parameters.element.props;
  return {
    element: 'MoxelUIBanner',
    props: {
      title: title || null,
      severity: severity === 'danger' ? 'Error' : severity.charAt(0).toUpperCase() + severity.slice(1),
    },
    children: mapChildren(parameters.element, parameters),
  };
};

const RADII: Readonly<Record<string, number>> = { medium: 6, full: 999 };
/**
 * Looks at own keys alone, so that a name such as 'constructor' does not find an inherited member.
 * A missing or unknown name gives 0.
 */
const radiusOf = (radius: string | undefined) =>
  radius !== undefined && Object.hasOwn(RADII, radius) ? RADII[radius]! : 0;

export const mapMoxelBorderRadiusToMobileBorderRadius = radiusOf;

const image: Mapper<'Image'> = ({ element }) => {
  const { src, alt, borderRadius, width, height } = element.props;
  return { element: 'MoxelUIImage', props: { value: src, alt, borderRadius: radiusOf(borderRadius), width, height } };
};

const spinner: Mapper<'Spinner'> = () => ({ element: 'MoxelUISpinner' });

/**
 * A skeleton without a radius gets 6, while an image without one gets 0. A radius that is given
 * but unknown is 0 in both.
 */
const skeleton: Mapper<'Skeleton'> = ({ element }) => {
  const { width = 96, height = 22, borderRadius } = element.props;
  return {
    element: 'Skeleton',
    props: {
      width,
      height,
      style: { borderRadius: borderRadius ? mapMoxelBorderRadiusToMobileBorderRadius(borderRadius) : 6 },
    },
  };
};

const avatar: Mapper<'Avatar'> = ({ element }) => {
  const { address: shown, size } = element.props;
  return { element: 'MoxelUIAvatar', props: { address: shown, size } };
};

/**
 * The text colour comes from the parameters and not from the element, so an address follows the
 * style its parent has set.
 */
const address: Mapper<'Address'> = ({ element, textColor }) => {
  const { address: shown, truncate, displayName, avatar: hasAvatar } = element.props;
  return {
    element: 'MoxelUIAddress',
    props: { address: shown, avatarSize: 'xs', truncate, displayName, avatar: hasAvatar, color: textColor },
  };
};

const tooltip: Mapper<'Tooltip'> = (parameters) => {
  const { content } = parameters.element.props;
  // The explanation may be a string or an element. Wrapping the string lets both go through
  // mapToTemplate.
  const shown = typeof content === 'string' ? Text({ children: content }) : content;
  return {
    element: 'MoxelUITooltip',
    propComponents: { content: mapToTemplate({ ...parameters, element: shown }) },
    children: mapChildren(parameters.element, parameters),
  };
};

const copyable: Mapper<'Copyable'> = ({ element }) => ({
  element: 'MoxelUICopyable',
  props: { text: element.props.value, sensitive: element.props.sensitive },
});

const divider: Mapper<'Divider'> = () => ({ element: 'MoxelUIDivider' });

const selector: Mapper<'Selector'> = (parameters) => {
  const { name, title, disabled } = parameters.element.props;
  // Cutting oversized content may have left an option empty.
  const choices = listOptions(parameters.element).filter((option) => listOptions(option).length > 0);
  // An option is drawn by its first child element. The filter above guarantees that there is one,
  // so the index 0 is valid.
  const optionComponents = choices.map((option, index) => ({
    key: `${index}`,
    ...mapToTemplate({ ...parameters, element: listOptions(option)[0]! }),
  }));
  // Built from the same filtered list as the components, because MoxelUISelector pairs the two by
  // position. Filtering one of them alone would draw options under the wrong values.
  const options = choices.map(({ props }) => {
    const { value: chosen, disabled: isOff } = props as { value: string; disabled?: boolean };
    return { value: chosen, disabled: isOff };
  });
  return {
    element: 'MoxelUISelector',
    props: { id: name, name, title, disabled, form: parameters.form, options },
    propComponents: { optionComponents },
  };
};

const footer: Mapper<'Footer'> = (parameters) => {
  // The children are taken to be buttons and are mapped here, not by the button mapper, because a
  // footer uses a different component for them.
  const buttons = getElementChildren(parameters.element) as MoxelElement<'Button'>[];
  return {
    ...DEFAULT_FOOTER,
    children: buttons.map((element, index) => {
      // The variant the Moxel asked for is passed on separately as moxelVariant, since the
      // position decides the actual one. A single button is also the last one, so it is primary.
      const { name, type, form: own, disabled, loading, variant } = element.props;
      return {
        key: `${index}`,
        element: 'MoxelUIFooterButton',
        props: {
          name,
          type,
          form: own ?? parameters.form,
          disabled,
          loading,
          isMoxelAction: true,
          // With two buttons, the primary one comes last.
          variant: index === buttons.length - 1 ? 'primary' : 'secondary',
          moxelVariant: variant,
        },
        children: mapTextToTemplate(getElementChildren(element), parameters),
      };
    }),
  };
};

/**
 * Spread into both the Moxel's footer and the default one, each of which adds its own children.
 * The constant itself stays unchanged.
 */
const DEFAULT_FOOTER: TemplateNode = { element: 'MoxelUIFooter', key: 'default-footer' };

const container: Mapper<'Container'> = (parameters) => {
  const { element, useFooter, onCancel, t } = parameters;
  // The position decides the role: the first child is the content and the second is the footer.
  // Further children are not shown.
  const [content, ownFooter] = mapChildren(element, parameters);
  const closeButton: TemplateNode = {
    element: 'MoxelUIFooterButton',
    key: 'default-button',
    props: { onCancel, variant: 'secondary', isMoxelAction: false, testID: 'default-moxel-footer-button' },
    children: t('navigation.close'),
  };
  // The Moxel's own footer comes first. Without one, the close button appears if there is an
  // onCancel to call, and otherwise there is no footer.
  const shownFooter = ownFooter ?? (onCancel && { ...DEFAULT_FOOTER, children: closeButton });
  // The footer stands next to the ScrollView and not inside it, so its buttons stay in place while
  // long content scrolls. Without useFooter even the Moxel's own footer is left out.
  return {
    element: 'Box',
    props: { flexDirection: BoxFlexDirection.Column, style: { flexGrow: 1, flexShrink: 1 } },
    children: [
      {
        element: 'ScrollView',
        key: 'default-scrollview',
        props: { testID: 'moxel-ui-renderer__scrollview', nestedScrollEnabled: true },
        children: { element: 'Box', props: { gap: 4, margin: 4 }, children: content ? [content] : [] },
      },
      ...(useFooter && shownFooter ? [shownFooter] : []),
    ],
  };
};

/**
 * Kinds such as Option, Radio and SelectorOption have no entry, because the mappers of their
 * parents read them directly. The table reads the mapper constants as the module loads, so it has
 * to stand below them.
 */
const MAPPERS: { [Kind in ElementKind]?: Mapper<Kind> } = {
  Box: box,
  Section: section,
  CollapsibleSection: collapsibleSection,
  Container: container,
  Footer: footer,
  Text: text,
  Bold: bold,
  Italic: italic,
  Link: link,
  Heading: heading,
  Icon: icon,
  Image: image,
  Row: row,
  Value: value,
  Address: address,
  Avatar: avatar,
  Card: card,
  Banner: banner,
  Tooltip: tooltip,
  Copyable: copyable,
  Divider: divider,
  Spinner: spinner,
  Skeleton: skeleton,
  Form: form,
  Field: field,
  Input: input,
  Button: button,
  Checkbox: checkbox,
  Dropdown: dropdown,
  RadioGroup: radioGroup,
  Selector: selector,
  AccountSelector: accountSelector,
  AssetSelector: assetSelector,
  AddressInput: addressInput,
  DateTimePicker: dateTimePicker,
};
