/*
 * Defines in tables what an interface may be built from. `findElementFault` looks up the kind of
 * an element, validates its props against `ELEMENT_PROPS`, then applies the rules of
 * `HELD_ELEMENTS` and `CHILD_RULES`, with `mayHold` deciding on each child element. The kinds are
 * the keys of `ELEMENT_PROPS` and type the other tables, so a misspelt kind does not compile. A
 * new kind starts there. Without a child rule it may have no children, and the compiler does not
 * point that out, because the table of rules is partial.
 */
import {
  type CaipAccountId,
  type CaipAssetType,
  type CaipChainId,
  isCaipAccountId,
  isCaipAssetType,
  isCaipChainId,
} from '@nembra/primitives';
import * as v from 'valibot';

/**
 * A custom schema runs the predicate and gives its output the CAIP type, which a plain
 * `v.string()` would lose.
 */
const CaipChain = v.custom<CaipChainId>(isCaipChainId);
const CaipAccount = v.custom<CaipAccountId>(isCaipAccountId);
const CaipAsset = v.custom<CaipAssetType>(isCaipAssetType);

/**
 * Used directly, it makes a prop required. The empty string passes.
 */
const text = v.string();
/**
 * The prop may be absent or undefined, so a component can hand on a prop that it did not get
 * itself. Null is refused.
 */
const texts = v.optional(text);
const flag = v.optional(v.boolean());
/** A length in points. A larger picture would not fit on any screen. */
const length = v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(2000)));
/**
 * An empty list passes here, unlike the `addresses` of an `AssetSelector`, which need at least one
 * account.
 */
const chainIds = v.optional(v.array(CaipChain));
/**
 * The const type parameter keeps the literals: `oneOf('sm', 'md')` gives 'sm' or 'md' as the type,
 * not string. The result is optional, so `Banner`, which must have a severity, uses `v.picklist`
 * directly.
 */
const oneOf = <const Values extends readonly string[]>(...values: Values) => v.optional(v.picklist(values));

/**
 * Shared by `Box`, `Section` and `CollapsibleSection`: a change here reaches all three.
 */
const LAYOUT = {
  direction: texts,
  alignment: oneOf('start', 'center', 'end', 'space-between', 'space-around'),
  crossAlignment: oneOf('start', 'center', 'end'),
  center: flag,
};

/** The props of each kind of element, apart from its children. */
export const ELEMENT_PROPS = {
  Box: LAYOUT,
  Section: LAYOUT,
  CollapsibleSection: { ...LAYOUT, label: text, isLoading: flag, isExpanded: flag },
  Container: {},
  Footer: {},
  Text: {
    color: oneOf('default', 'alternative', 'muted', 'error', 'success', 'warning'),
    alignment: oneOf('start', 'center', 'end'),
    size: oneOf('sm', 'md'),
    fontWeight: oneOf('regular', 'medium', 'bold'),
  },
  Bold: {},
  Italic: {},
  Link: { href: text },
  Heading: { size: oneOf('sm', 'md', 'lg') },
  Icon: {
    name: text,
    color: oneOf('default', 'muted', 'primary', 'error', 'warning', 'success'),
    size: oneOf('md', 'inherit'),
  },
  Image: { src: text, alt: texts, borderRadius: texts, width: length, height: length },
  Row: { label: text, variant: oneOf('default', 'critical', 'warning'), tooltip: texts },
  Value: { value: text, extra: texts },
  Address: { address: text, truncate: flag, displayName: flag, avatar: flag },
  Avatar: { address: text, size: oneOf('sm', 'md', 'lg') },
  /** `title` can be an element: see `HELD_ELEMENTS`. */
  Card: { image: texts, description: texts, value: texts, extra: texts },
  Banner: { title: text, severity: v.picklist(['danger', 'info', 'success', 'warning']) },
  Tooltip: {},
  Copyable: { value: text, sensitive: flag },
  Divider: {},
  Spinner: {},
  Skeleton: { width: length, height: length, borderRadius: texts },
  Form: { name: text },
  Field: { label: texts, error: texts },
  Input: { name: text, type: oneOf('text', 'password', 'number'), value: texts, placeholder: texts, disabled: flag },
  Button: {
    name: texts,
    type: oneOf('button', 'submit'),
    form: texts,
    variant: oneOf('primary', 'secondary', 'destructive'),
    size: oneOf('sm', 'md'),
    disabled: flag,
    loading: flag,
  },
  Checkbox: { name: text, label: texts, variant: oneOf('default', 'toggle'), checked: flag, disabled: flag },
  Dropdown: { name: text, value: texts, disabled: flag },
  Option: { value: text, disabled: flag },
  RadioGroup: { name: text, value: texts, disabled: flag },
  Radio: { value: text, disabled: flag },
  Selector: { name: text, title: texts, value: texts, disabled: flag },
  SelectorOption: { value: text, disabled: flag },
  AccountSelector: {
    name: text,
    chainIds,
    hideExternalAccounts: flag,
    switchGlobalAccount: flag,
    value: v.optional(CaipAccount),
    disabled: flag,
  },
  AssetSelector: {
    name: text,
    addresses: v.pipe(v.array(CaipAccount), v.nonEmpty()),
    chainIds,
    value: v.optional(CaipAsset),
    disabled: flag,
  },
  AddressInput: {
    name: text,
    chainId: CaipChain,
    value: texts,
    placeholder: texts,
    displayAvatar: flag,
    disabled: flag,
  },
  DateTimePicker: {
    name: text,
    type: oneOf('date', 'time', 'datetime'),
    value: texts,
    placeholder: texts,
    disabled: flag,
    disablePast: flag,
    disableFuture: flag,
  },
} as const satisfies Record<string, v.ObjectEntries>;

export type ElementKind = keyof typeof ELEMENT_PROPS;

export function isElementKind(value: unknown): value is ElementKind {
  // Own keys only. With `in`, the text "toString" would pass through the prototype, and the lookup
  // of its props would give a function.
  return typeof value === 'string' && Object.hasOwn(ELEMENT_PROPS, value);
}

/** The kinds that are allowed inside a text. */
export const TEXT_LEVEL_KINDS = ['Bold', 'Italic', 'Link'] as const satisfies ElementKind[];
/** The kinds that are allowed only inside a certain parent. */
const BOUND_KINDS: readonly ElementKind[] = ['Container', 'Footer', 'Option', 'Radio', 'SelectorOption'];
/** The kinds that accept user input, and store it under their name. */
export const INPUT_KINDS = [
  'Input',
  'Checkbox',
  'Dropdown',
  'RadioGroup',
  'Selector',
  'AccountSelector',
  'AssetSelector',
  'AddressInput',
  'DateTimePicker',
] as const satisfies ElementKind[];
/** The kinds that only show something. */
const SHOWN_KINDS: readonly ElementKind[] = [
  ...TEXT_LEVEL_KINDS,
  'Text',
  'Heading',
  'Icon',
  'Image',
  'Value',
  'Address',
  'Avatar',
];

/**
 * What a parent accepts. `least` and `most` count the children after `flattenNodes`, texts
 * included.
 */
export type ChildRule = {
  kinds: readonly ElementKind[] | 'any';
  /**
   * Without it, a text is refused even where `kinds` is 'any'.
   */
  holdsText?: true;
  /**
   * Absent means 0: the parent may be empty.
   */
  least?: number;
  /**
   * Absent means that there is no upper limit.
   */
  most?: number;
};

/**
 * Elements only: a `Box` refuses a bare string, which needs a `Text` around it.
 */
const ANY: ChildRule = { kinds: 'any' };
/**
 * Lets formatting nest: a `Text` may hold a `Bold`, which may hold an `Italic`, with strings at
 * each level.
 */
const TEXT_LEVEL: ChildRule = { kinds: TEXT_LEVEL_KINDS, holdsText: true };
/**
 * The empty list matches no kind, so every element is refused and only strings remain.
 */
const TEXTS: ChildRule = { kinds: [], holdsText: true };

/** The allowed children of each kind. Kinds that are missing here have none. */
export const CHILD_RULES: Partial<Record<ElementKind, ChildRule>> = {
  Box: ANY,
  Section: ANY,
  CollapsibleSection: ANY,
  Container: { kinds: 'any', least: 1, most: 2 },
  Footer: { kinds: ['Button'], least: 1, most: 2 },
  Text: TEXT_LEVEL,
  Bold: TEXT_LEVEL,
  Italic: TEXT_LEVEL,
  Link: { kinds: ['Bold', 'Italic', 'Icon'], holdsText: true },
  Heading: TEXTS,
  Row: ANY,
  Banner: ANY,
  Tooltip: { kinds: 'any', holdsText: true },
  Form: ANY,
  Field: { kinds: INPUT_KINDS, least: 1, most: 1 },
  Button: TEXT_LEVEL,
  Dropdown: { kinds: ['Option'] },
  Option: TEXTS,
  RadioGroup: { kinds: ['Radio'] },
  Radio: TEXTS,
  Selector: { kinds: ['SelectorOption'] },
  SelectorOption: { kinds: [...SHOWN_KINDS, 'Card', 'Box'], least: 1, most: 1 },
};

/** Elements that are passed as a prop instead of a child: a title, or a tooltip's content. */
export const HELD_ELEMENTS: Partial<Record<ElementKind, { prop: string; rule: ChildRule }>> = {
  Card: { prop: 'title', rule: { kinds: SHOWN_KINDS, holdsText: true, least: 1, most: 1 } },
  Tooltip: { prop: 'content', rule: { kinds: SHOWN_KINDS, holdsText: true, least: 1, most: 1 } },
};

/**
 * Even 'any' leaves out the bound kinds, which a rule must name to allow. A `Box` may hold a
 * `Button` but no `Option`, while a `Dropdown` lists `Option` and may hold nothing else. The
 * footer of a `Container` is not decided here: `findContainerFault` checks it by its position.
 */
export function mayHold({ kinds }: ChildRule, kind: ElementKind): boolean {
  return kinds === 'any' ? !BOUND_KINDS.includes(kind) : kinds.includes(kind);
}
