/*
 * Turns a Moxel's input elements into template nodes, each naming an app component and its props.
 * The mappers pick props by name, so an unlisted prop of an element does not reach the component.
 * Each also passes on the form it was given, which together with the name identifies the field's
 * value. Dropdowns and radio groups share one path that reads their options from the child
 * elements.
 */
import { getElementChildren, type MoxelElement } from '@nembra/moxel-sdk';
import type { MapperParameters, TemplateNode } from './template';

type OfKind<Kind extends MoxelElement['type']> = Pick<MapperParameters<MoxelElement<Kind>>, 'element' | 'form'>;

/**
 * `name` is the text that the user sees, and `value` is what the field stores.
 */
export type ShownOption = { value: string; name: string; disabled?: boolean };

export function constructInputProps({ type }: { type?: string }): Record<string, unknown> {
  // Automatic capitals and corrections would change a typed password unnoticed, as its characters
  // are hidden.
  if (type === 'password') return { secureTextEntry: true, autoCapitalize: 'none', autoCorrect: false };
  return type === 'number' ? { keyboardType: 'numeric' } : {};
}

export function input({ element, form }: OfKind<'Input'>): TemplateNode {
  // The remaining props are used just to look up the type and are not passed to the component.
  const { name, placeholder, disabled, ...props } = element.props;
  return {
    element: 'MoxelUIInput',
    props: { ...constructInputProps(props), id: name, name, placeholder, disabled, form },
  };
}

export function addressInput({ element, form }: OfKind<'AddressInput'>): TemplateNode {
  const { name, chainId, displayAvatar, disabled, placeholder } = element.props;
  return { element: 'MoxelUIAddressInput', props: { name, form, chainId, displayAvatar, disabled, placeholder } };
}

export function checkbox({ element, form }: OfKind<'Checkbox'>): TemplateNode {
  const { name, label, variant, disabled } = element.props;
  return { element: 'MoxelUICheckbox', props: { name, label, variant, disabled, form } };
}

export function dropdown({ element, form }: OfKind<'Dropdown'>): TemplateNode {
  return { element: 'MoxelUIDropdown', props: choiceProps(element, form) };
}

export function radioGroup({ element, form }: OfKind<'RadioGroup'>): TemplateNode {
  return { element: 'MoxelUIRadioGroup', props: choiceProps(element, form) };
}

function choiceProps(element: MoxelElement<'Dropdown' | 'RadioGroup'>, form?: string) {
  const { name, disabled } = element.props;
  // The visible name is the option's text children joined without a separator: 'Pay ' and 'now'
  // give 'Pay now'.
  const options = listOptions(element).map((option): ShownOption => {
    const { value, disabled: isOff } = option.props as { value: string; disabled?: boolean };
    return { value, name: getElementChildren(option).join(''), disabled: isOff };
  });
  return { id: name, name, disabled, form, options };
}

/**
 * Keeps the child elements and drops plain strings, which cannot carry a value.
 */
export function listOptions(element: MoxelElement): MoxelElement[] {
  return getElementChildren(element).filter((child) => typeof child === 'object');
}

export function accountSelector({ element, form }: OfKind<'AccountSelector'>): TemplateNode {
  const { name, hideExternalAccounts, chainIds, switchGlobalAccount, disabled } = element.props;
  return {
    element: 'MoxelUIAccountSelector',
    props: { id: name, name, hideExternalAccounts, chainIds, switchGlobalAccount, disabled, form },
  };
}

export function assetSelector({ element, form }: OfKind<'AssetSelector'>): TemplateNode {
  const { name, addresses, chainIds, disabled } = element.props;
  return { element: 'MoxelUIAssetSelector', props: { name, addresses, chainIds, disabled, form } };
}

export function dateTimePicker({ element, form }: OfKind<'DateTimePicker'>): TemplateNode {
  const { type, name, placeholder, disabled, disablePast, disableFuture } = element.props;
  return {
    element: 'MoxelUIDateTimePicker',
    props: { form, type, name, placeholder, disabled, disablePast, disableFuture },
  };
}
