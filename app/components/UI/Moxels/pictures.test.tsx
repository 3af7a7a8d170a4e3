/*
 * Takes screenshots of Moxel dialogs and approval sheets, once in the light theme and once in the
 * dark one, without asserting anything about them. Approval requests go straight to the
 * ApprovalController, with no site or running Moxel behind them. Dialogs draw interfaces built
 * from SDK components, while the install, result and account name sheets get handwritten data.
 * Pending requests are rejected before the next sheet is opened, so that each picture shows one
 * sheet only.
 */
import {
  Address, Avatar, Banner, Bold, Box, Button, Card, Checkbox, CollapsibleSection, Container, Copyable, Divider, Dropdown, Field, Footer, Form, Heading, Icon, Image, Input, Italic, Link, Option, Radio, RadioGroup, Row, Section, Selector, SelectorOption, Skeleton, Spinner, Text, Tooltip, Value, AccountSelector, DateTimePicker, AddressInput,
} from '@nembra/moxel-sdk';
import { ApprovalType, DIALOG_APPROVAL_TYPES } from '@nembra/primitives';
import { it } from 'vitest';
import { page } from 'vitest/browser';
import { setAppTheme } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { Engine } from '~/core/Engine';
import { openPayingWallet } from '~/test/openPayingWallet';
import { InstallMoxelApproval, MoxelAccountCustomNameApproval, MoxelDialogApproval } from '.';

/**
 * Inline markup, so the pictures that use it need no download.
 */
const SVG = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48"><rect width="48" height="48" fill="#3b2a6b"/><circle cx="24" cy="20" r="9" fill="#f6c35b"/></svg>';
const OUT = '/work/moxview/.cache/pics/';
const wait = (ms: number) => new Promise((r) => setTimeout(r, ms));
/**
 * Owner of the interfaces and origin of the dialogs. Nothing in this test installs it.
 */
const M = 'npm:@lantern/moxel';

// The pauses alone take 10.9 seconds for each theme: seven pictures at 1300 ms and six clean-ups
// at 300 ms. That is why the test sets its own time limit at the end.
it.each(['light', 'dark'])('pictures %s', async (theme) => {
  await page.viewport(412, 915);
  const { from } = (await openPayingWallet({
    tables: { confirm: () => ({ sheets: {
      [ApprovalType.MoxelInstall]: () => InstallMoxelApproval,
      [ApprovalType.MoxelUpdate]: () => InstallMoxelApproval,
      [ApprovalType.MoxelInstallResult]: () => InstallMoxelApproval,
      [ApprovalType.MoxelDialogAlert]: () => MoxelDialogApproval,
      [ApprovalType.MoxelDialogConfirmation]: () => MoxelDialogApproval,
      [ApprovalType.MoxelDialogDefault]: () => MoxelDialogApproval,
      [ApprovalType.ShowNameMoxelAccount]: () => MoxelAccountCustomNameApproval,
    } }) },
  })) as never as { from: string; store: { dispatch(a: unknown): void } };
  // The cast only satisfies the type: the second run passes "dark" here.
  ReduxService.store.dispatch(setAppTheme(theme as 'light'));
  const { MoxelInterfaceController, ApprovalController } = Engine.context;
  // The pause lets the screen settle before the shot. The theme in the file name, as in
  // form-dark.png, keeps the second run from overwriting the first.
  const shoot = async (name: string) => { await wait(1300); await page.screenshot({ path: `${OUT}${name}-${theme}.png` }); };
  // Rejects all pending requests, whatever their type. Object.keys makes a separate list first, so
  // the loop does not depend on the state that it changes.
  const end = async () => { for (const id of Object.keys(ApprovalController.state.pendingApprovals)) ApprovalController.rejectRequest(id, new Error('x')); await wait(300); };
  const dialog = async (name: string, content: never, type: string = DIALOG_APPROVAL_TYPES.default) => {
    // The interface has to exist first, because its id is also the id of the approval request and
    // its only data.
    const id = MoxelInterfaceController.createInterface(M, content);
    // Not awaited, because the request stays open until end rejects it. The catch absorbs that
    // rejection, which would otherwise count as unhandled and fail the run.
    ApprovalController.addRequest({ id, origin: M, type, requestData: { id } }, true).catch(() => undefined);
    await shoot(name); await end();
  };
  // Covers input components. The submit button sits in the footer, outside the form, and refers to
  // it by the name "trip", so both names must change together. The "Pay to" field has an error to
  // picture that state.
  await dialog('form', Container({ children: [Box({ children: [
    Heading({ children: 'Plan your trip', size: 'md' }),
    Text({ children: ['Tell us ', Bold({ children: 'where' }), ' you go and ', Italic({ children: 'when' }), '. More on ', Link({ href: 'https://lantern.example/help', children: ['our pages ', Icon({ name: 'arrow-right' })] }), '.'] }),
    Form({ name: 'trip', children: [
      Field({ label: 'City', children: Input({ name: 'city', placeholder: 'Bern' }) }),
      Field({ label: 'Unit', children: Dropdown({ name: 'unit', children: [Option({ value: 'c', children: 'Celsius' }), Option({ value: 'f', children: 'Fahrenheit' })] }) }),
      Field({ label: 'Day', children: DateTimePicker({ name: 'day', type: 'date' }) }),
      Field({ label: 'Account', children: AccountSelector({ name: 'acc' }) }),
      Field({ label: 'Pay to', error: 'This is no address', children: AddressInput({ name: 'to', chainId: 'eip155:1' }) }),
      Field({ label: 'Pace', children: RadioGroup({ name: 'pace', children: [Radio({ value: 'a', children: 'Slow' }), Radio({ value: 'b', children: 'Fast' })] }) }),
      Checkbox({ name: 'agree', label: 'I take my umbrella' }),
      Checkbox({ name: 'tog', label: 'Remind me', variant: 'toggle' }),
    ] }),
  ] }), Footer({ children: [Button({ name: 'no', children: 'Later' }), Button({ name: 'ok', type: 'submit', form: 'trip', children: 'Save trip' })] })] }) as never);
  // Covers components that mostly display something, including row variants, a sensitive value and
  // a section that starts open. The confirmation type gives it a different sheet layout to picture
  // than the default type above.
  await dialog('shown', Box({ children: [
    Row({ label: 'From', children: Address({ address: from, displayName: true }) }),
    Row({ label: 'To', variant: 'warning', tooltip: 'Who gets it', children: Text({ children: 'a new contract' }) }),
    Row({ label: 'Risk', variant: 'critical', children: Text({ children: 'known theft' }) }),
    Row({ label: 'Amount', children: Value({ value: '1.25 ETH', extra: '$3,125.00' }) }),
    Divider({}),
    Banner({ title: 'Look twice', severity: 'warning', children: Text({ children: 'This contract is two days old.' }) }),
    Section({ children: [Card({ title: 'Lantern', image: SVG, description: 'A light in the dark', value: '3', extra: 'new' }), Copyable({ value: '0x1234567890123456789012345678901234567890' }), Copyable({ value: 'secret', sensitive: true })] }),
    CollapsibleSection({ label: 'Details', isExpanded: true, children: [Text({ children: 'Inside', color: 'muted' }), Skeleton({})] }),
    Box({ direction: 'horizontal', children: [Image({ src: SVG, width: 48, height: 48, borderRadius: 'medium' }), Avatar({ address: from, size: 'md' }), Spinner({}), Tooltip({ content: 'Hello', children: Text({ children: 'What is this' }) })] }),
    Selector({ name: 's', title: 'Pick one', children: [SelectorOption({ value: 'x', children: Card({ title: 'First', description: 'of two', value: '1' }) })] }),
    Button({ name: 'more', children: 'Show more' }), Button({ name: 'del', variant: 'destructive', children: 'Delete' }),
  ] }) as never, DIALOG_APPROVAL_TYPES.confirmation);
  const data = { metadata: { id: 'i1', origin: M, dappOrigin: 'https://app.harbor.example' }, moxelId: M };
  // The id replaces the "i1" in the shared metadata. The inner spread is needed because a new
  // metadata object would otherwise drop the origin and dappOrigin.
  const add = (id: string, type: string, requestState: object) => ApprovalController.addRequest({ id, origin: 'https://app.harbor.example', type, requestData: { ...data, metadata: { ...data.metadata, id } }, requestState: requestState as never }, true).catch(() => undefined);
  // The key permission comes last here, but describePermissions marks it grave and moves it to the
  // front, with Litecoin in its title for coin type 2.
  add('i1', ApprovalType.MoxelInstall, { loading: false, connections: {}, permissions: { 'endowment:network-access': {}, moxel_dialog: {}, moxel_manageState: {}, 'endowment:cronjob': {}, moxel_getBip44Entropy: { caveats: [{ type: 'permittedCoinTypes', value: [{ coinType: 2 }] }] } } });
  await shoot('connect');
  // The press moves the same request on to its next step, so there is no clean-up between these
  // two pictures.
  await page.getByTestId('moxel-install-connect').click();
  await shoot('install');
  await end();
  add('i2', ApprovalType.MoxelInstallResult, { loading: false, type: ApprovalType.MoxelInstall, error: 'Cannot install version "1.4.0" of moxel "npm:@lantern/moxel": The moxel is not on the allowlist.' });
  await shoot('error'); await end();
  // Differs from the request before only in its id and the missing error, which makes it the
  // success case.
  add('i3', ApprovalType.MoxelInstallResult, { loading: false, type: ApprovalType.MoxelInstall });
  await shoot('success'); await end();
  // Does not use add, because this request comes from the Moxel itself and carries only a
  // suggested name.
  ApprovalController.addRequest({ id: 'i4', origin: M, type: ApprovalType.ShowNameMoxelAccount, requestData: { moxelSuggestedAccountName: 'Lantern 1' } }, true).catch(() => undefined);
  await shoot('name'); await end();
}, 60_000);
