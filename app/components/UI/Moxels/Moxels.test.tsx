/*
 * Drives the Moxel screens in a wallet opened in the browser, and checks some of their helper
 * functions directly. A wallet test puts content or a request into the live controllers, clicks
 * through the page as a user would, and then reads the promise of the request or the controllers'
 * state. `openWallet` has to run before the helpers that add requests, because they use
 * `Engine.context`. The later table tests need no wallet: they cover the template mapping, the
 * picker's transitions, date texts and the check that an image loads nothing from outside.
 */
import {
  Box,
  Button,
  Container,
  DateTimePicker,
  Dropdown,
  Field,
  Footer,
  Form,
  Icon,
  Image,
  Input,
  Link,
  type MoxelElement,
  Option,
  Row,
  Section,
  Skeleton,
  Text,
} from '@nembra/moxel-sdk';
import { ContentType, HandlerType, MoxelEndowments } from '@nembra/moxel-utils';
import { SubjectType } from '@nembra/permission-controller';
import { ApprovalType, DIALOG_APPROVAL_TYPES } from '@nembra/primitives';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { AlertModalSelectorsIDs, ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { openPayingWallet } from '~/test/openPayingWallet';
import {
  InstallMoxelApproval,
  MoxelAccountCustomNameApproval,
  MoxelDialogApproval,
  MoxelInsights,
  useMoxelInsightAlerts,
} from '.';
import {
  MoxelDialogSelectorsIDs as Dialog,
  MoxelInstallSelectorsIDs as Install,
  MoxelAccountNameSelectorsIDs as Name,
} from './testIds';
import { answerPicker, formatDateForDisplay, type PickerState } from './ui/components/MoxelUIDateTimePicker';
import { isSelfContained } from './ui/components/MoxelUIImage';
import { mapToTemplate } from './ui/mapToTemplate';

const MOXEL = 'npm:@lantern/moxel';
const SITE = 'https://app.harbor.example';

// The spies sit on objects of the shared `Engine`, so a fake left in place would answer calls in
// the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * Opens the wallet with the Moxel screens registered for confirmations: sheets by approval type,
 * plus the insight row and its alerts. Each entry is a function that returns the component or
 * hook, not the component itself.
 */
const openWallet = () =>
  openPayingWallet({
    tables: {
      confirm: () => ({
        sheets: {
          // Four approval types lead to the same component, which reads the type of the request to
          // choose its step. A type without an entry here would have no sheet from this table.
          [ApprovalType.MoxelInstall]: () => InstallMoxelApproval,
          [ApprovalType.MoxelInstallResult]: () => InstallMoxelApproval,
          [ApprovalType.MoxelUpdate]: () => InstallMoxelApproval,
          [ApprovalType.MoxelConnect]: () => InstallMoxelApproval,
          // Confirmation and default dialogs also share a component; the type decides which
          // buttons it draws and what cancelling answers.
          [ApprovalType.MoxelDialogConfirmation]: () => MoxelDialogApproval,
          [ApprovalType.MoxelDialogDefault]: () => MoxelDialogApproval,
          [ApprovalType.ShowNameMoxelAccount]: () => MoxelAccountCustomNameApproval,
        },
        rows: { moxelInsights: () => MoxelInsights },
        alerts: { moxelInsights: () => useMoxelInsightAlerts },
      }),
    },
  });

/**
 * Opens a dialog as the Moxel would. The interface comes first because its id is needed twice: as
 * the id of the approval and, in `requestData`, as the content to draw. The promise is returned
 * inside an object and not awaited, since it settles only after the test has clicked a button.
 */
function ask(content: MoxelElement, type: string = DIALOG_APPROVAL_TYPES.default) {
  const { MoxelInterfaceController, ApprovalController } = Engine.context;
  const id = MoxelInterfaceController.createInterface(MOXEL, content, undefined, ContentType.Dialog);
  return { id, answer: ApprovalController.addRequest({ id, origin: MOXEL, type, requestData: { id } }, true) };
}

it("fills in a Moxel's form; the Moxel receives the input and updates its content", async () => {
  await openWallet();
  const heard: unknown[] = [];
  // Stands in for the Moxel: events that the form sends through the messenger are collected in
  // `heard`, in order of arrival, and no Moxel code has to run.
  vi.spyOn(Engine.controllerMessenger, 'call').mockImplementation((async (
    _type: string,
    { request }: { request: { params: { event: unknown } } },
  ) => {
    heard.push(request.params.event);
  }) as never);
  // Without a value the user's input fills the field. With one, the Moxel sets the content, which
  // the update further down relies on.
  const city = (value?: string) => Field({ label: 'City', children: Input({ name: 'city', value }) });
  // No value is given, so the first option counts as chosen; the button is therefore found as
  // `Unit: Celsius` below.
  const unit = Field({
    label: 'Unit',
    children: Dropdown({
      name: 'unit',
      children: [Option({ value: 'c', children: 'Celsius' }), Option({ value: 'f', children: 'Fahrenheit' })],
    }),
  });
  // The submit button stands in the footer, outside the form, and is tied to it only by `form:
  // 'trip'`.
  const { id, answer } = ask(
    Container({
      children: [
        Form({ name: 'trip', children: [city(), unit, Input({ name: 'pin', type: 'password', placeholder: 'PIN' })] }),
        Footer({ children: Button({ name: 'save', type: 'submit', form: 'trip', children: 'Save' }) }),
      ],
    }),
  );
  await page.getByRole('textbox', { name: 'City' }).fill('Bern');
  await page.getByLabelText('PIN').fill('1234');
  await page.getByRole('button', { name: 'Unit: Celsius' }).click();
  await page.getByText('Fahrenheit').click();
  await page.getByRole('button', { name: 'Save' }).click();
  const trip = { city: 'Bern', unit: 'f' };
  // The event is sent after the click, so the check is repeated until it arrives. The submission
  // must be the last event, after the changes of the single fields.
  await vi.waitFor(() =>
    expect(heard.at(-1)).toEqual({ type: 'FormSubmitEvent', name: 'trip', value: { ...trip, pin: '1234' } }),
  );
  // Typing is reported on its own as well, before any submission.
  expect(heard).toContainEqual({ type: 'InputChangeEvent', name: 'city', value: 'Bern' });
  const { MoxelInterfaceController } = Engine.context;
  // The password goes to the Moxel with the submission, but it must not stay in the stored state:
  // `pin` is '1234' in the event and null here.
  expect(MoxelInterfaceController.getInterface(MOXEL, id).state).toEqual({ trip: { ...trip, pin: null } });

  // New content replaces the form while the dialog is open. A value set by the Moxel wins over
  // what the user typed, so `Bern` becomes `Basel`.
  MoxelInterfaceController.updateInterface(MOXEL, id, Form({ name: 'trip', children: [city('Basel'), unit] }));
  await expect.element(page.getByRole('textbox', { name: 'City' })).toHaveValue('Basel');
  // The new content has no footer, so the wallet adds its own button. It cancels the dialog, and
  // cancelling a default dialog answers null.
  await page.getByTestId('default-moxel-footer-button').click();
  expect(await answer).toBeNull();
});

it("keeps a Moxel's text and images inside their frame", async () => {
  await openWallet();
  // The address is hidden one level down, in an image inside an SVG drawing. Looking only at the
  // outer source would miss it.
  const spy = 'https://spy.example/pixel.png';
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><image href="${spy}"/></svg>`;
  // Three things try to leave the frame: direction marks that would display `evil` backwards, a
  // drawing that loads a remote picture, and 3000 lines with over 500 characters each, about 1.5
  // million in total.
  const { answer } = ask(
    Box({
      children: [
        Text({ children: 'pay \u202eevil\u202c now' }),
        Text({ children: Link({ href: 'https://lantern.example/help', children: 'Help' }) }),
        Image({ src: drawing, alt: 'Lantern' }),
        ...Array.from({ length: 3000 }, (_, line) => Text({ children: `Line ${line} ${'w'.repeat(500)}` })),
      ],
    }),
    DIALOG_APPROVAL_TYPES.confirmation,
  );
  // The marks U+202E and U+202C are gone, while the words between them stay.
  await expect.element(page.getByText('pay evil now')).toBeVisible();
  await expect.element(page.getByText(strings('moxels.cut'))).toBeInTheDocument();
  // The browser records the resources it loads under their address, so an empty list shows that
  // the picture was not requested.
  expect(performance.getEntriesByName(spy)).toEqual([]);
  // A link does not open at once. A warning first names the Moxel and spells out the full address.
  await page.getByRole('link', { name: 'Help' }).click();
  await expect
    .element(page.getByText(/lantern\/moxel, a Moxel, leads you to: https:\/\/lantern\.example\/help/))
    .toBeVisible();
  // The dialog underneath has a Cancel button too. The warning opened later, so its button is the
  // last match; the first would refuse the dialog itself.
  await page
    .getByRole('button', { name: strings('controls.cancel') })
    .last()
    .click();
  // The confirm button is disabled while `useHold` reports a hold, so the test waits for it before
  // clicking. The answer also proves that cancelling the warning left the dialog open.
  await expect.element(page.getByTestId(Dialog.CONFIRM)).toBeEnabled();
  await page.getByTestId(Dialog.CONFIRM).click();
  expect(await answer).toBe(true);
});

it('asks for a day and then for a time, and keeps both', async () => {
  await openWallet();
  // Each change of the field is sent to the Moxel, so the messenger gets an answer that does
  // nothing.
  vi.spyOn(Engine.controllerMessenger, 'call').mockImplementation((async () => null) as never);
  const { id } = ask(Field({ label: 'When', children: DateTimePicker({ name: 'when' }) }));
  await page.getByRole('button', { name: 'When' }).click();
  // Other elements can carry the same label while the picker is open; the last match is the
  // picker's input. The same locator serves the day and then the time.
  const field = () => page.getByLabelText('When', { exact: true }).last();
  await field().fill('2027-03-04');
  // Enter confirms the day and moves the picker on to the time. Only the second Enter completes
  // the value.
  await userEvent.keyboard('{Enter}');
  await field().fill('09:05');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'When: 3/4/2027, 9:05 AM' })).toBeVisible();
  const state = Engine.context.MoxelInterfaceController.getInterface(MOXEL, id).state;
  // The state holds an ISO text in UTC, while the user picks local time. Building the expected
  // value from local parts keeps the test independent of the time zone. Months count from zero, so
  // 2 is March.
  expect(state).toEqual({ when: new Date(2027, 2, 4, 9, 5).toISOString() });
});

it('shows the insights of Moxels on a payment, and a failing Moxel does not delay it', async () => {
  const { ask: pay } = await openWallet();
  const { MoxelController, MoxelInterfaceController, PermissionController, SubjectMetadataController } = Engine.context;
  const [lantern, broken] = [MOXEL, 'npm:broken'];
  // Both Moxels need the insight permission, or they would not be asked about the payment.
  for (const origin of [lantern, broken]) {
    SubjectMetadataController.addSubjectMetadata({ origin, subjectType: SubjectType.Moxel });
    const approvedPermissions = { [MoxelEndowments.TransactionInsight]: {} };
    PermissionController.grantPermissions({ subject: { origin }, approvedPermissions });
  }
  // Neither Moxel is installed. This makes the controller report them as ready to run.
  vi.spyOn(MoxelController, 'getRunnableMoxels').mockReturnValue([{ id: lantern }, { id: broken }] as never);
  const answer = async ({ moxelId, handler }: { moxelId: string; handler: string }) => {
    // The wallet's own signer uses the same controller method.
    if (handler !== HandlerType.OnTransaction) throw new Error('Not here');
    // Only this Moxel fails. The payment must still show the other's insight and remain possible
    // to confirm.
    if (moxelId === broken) throw new Error('I would rather not');
    // A link into the wallet itself, which would navigate away from the open payment if it were
    // followed.
    const way = Link({ href: 'nembra://client/', children: 'Go home' });
    const content = Box({ children: [Text({ children: 'This address is two days old.' }), Text({ children: way })] });
    // An insight hands over the id of a stored interface, not its content. The severity `critical`
    // is what raises the alert that has to be acknowledged below.
    return { id: MoxelInterfaceController.createInterface(lantern, content), severity: 'critical' };
  };
  vi.spyOn(MoxelController, 'handleRequest').mockImplementation(answer as never);

  // Repeating four hex digits ten times gives the 40 digits of an address.
  const { transactionMeta } = await pay({ to: `0x${'7c4e'.repeat(10)}`, value: '0x1' });
  await expect.element(page.getByText('This address is two days old.')).toBeVisible();
  // The failure appears as a note under the Moxel's name, with the prefix `npm:` removed.
  await expect.element(page.getByText(strings('moxels.insight_failed', { name: 'broken' }))).toBeInTheDocument();
  await expect
    .element(page.getByText(strings('moxels.critical_title', { name: '@lantern/moxel' })).first())
    .toBeVisible();
  // The link does not close the payment.
  await page.getByRole('link', { name: 'Go home' }).click();
  // While a payment is open the wallet answers the link with a busy message, which has to be
  // closed before going on.
  await expect.element(page.getByText(strings('ecosystem.error.busy'))).toBeVisible();
  await page.getByRole('button', { name: strings('controls.ok'), exact: true }).click();
  // A critical insight blocks the direct way: the alert must be opened, its box ticked and the
  // alert closed before the payment is confirmed.
  await page.getByRole('button', { name: /^Review alert/ }).click();
  await page.getByTestId(AlertModalSelectorsIDs.ALERT_MODAL_CHECKBOX).click();
  await page.getByTestId(AlertModalSelectorsIDs.GOT_IT_BUTTON).click();
  await page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON).click();
  // Either status will do, because the transaction may already be confirmed by the time it is
  // read.
  await vi.waitFor(() => {
    const { status } = Engine.context.TransactionController.state.transactions.find(
      ({ id }) => id === transactionMeta.id,
    )!;
    expect(['submitted', 'confirmed']).toContain(status);
  });
  // Once the payment is sent, neither the insights nor the interfaces drawn for them may remain in
  // the state.
  expect(Engine.context.MoxelInsightsController.state.insights).toEqual({});
  expect(MoxelInterfaceController.state.interfaces).toEqual({});
});

/**
 * Coin type 2 is Litecoin in the SLIP-44 list, which is why the install test expects a line about
 * Litecoin funds.
 */
const permissions = {
  moxel_dialog: {},
  moxel_getBip44Entropy: { caveats: [{ type: 'permittedCoinTypes', value: [{ coinType: 2 }] }] },
};
/**
 * Adds an install request as the site would cause it. The type doubles as the id, so a test can
 * address the open request later by its type, and must settle it before adding another of the same
 * type.
 */
const requestInstall = (type: string, requestState: object) => {
  const requestData = { moxelId: MOXEL, metadata: { id: type, origin: MOXEL, dappOrigin: SITE } };
  const request = { id: type, origin: SITE, type, requestData, requestState: requestState as never };
  return Engine.context.ApprovalController.addRequest(request, true);
};

it('asks twice before it installs a Moxel, and shows the result', async () => {
  await openWallet();
  const consent = requestInstall(ApprovalType.MoxelInstall, { loading: true });
  await expect.element(page.getByText(strings('moxels.fetching'))).toBeVisible();
  // Changes the open request in place: the sheet leaves the progress step and asks about the
  // connection, without a second request.
  Engine.context.ApprovalController.updateRequestState({
    id: ApprovalType.MoxelInstall,
    requestState: { loading: false, connections: {}, permissions } as never,
  });
  // This first consent only moves the sheet to the permissions. The request stays pending until
  // the second one.
  await page.getByTestId(Install.CONNECT).click();
  await expect.element(page.getByText('Control your Litecoin funds')).toBeVisible();
  await page.getByTestId(Install.APPROVE).click();
  expect(await consent).toMatchObject({ moxelId: MOXEL, permissions });

  // The result is a request of its own. It has nothing to refuse, so the OK button accepts it and
  // `outcome` resolves even for an error.
  const outcome = requestInstall(ApprovalType.MoxelInstallResult, { loading: false, error: 'It is blocked.' });
  await expect.element(page.getByText('It is blocked.')).toBeVisible();
  await page.getByTestId(Install.OK).click();
  await outcome;

  const request = requestInstall(ApprovalType.MoxelInstall, { loading: false, connections: {}, permissions });
  // The handler is attached before the click, so that the rejection is never without one.
  const refused = request.catch((error: Error) => error.message);
  await page.getByTestId(Install.CANCEL).click();
  expect(await refused).toContain('rejected');
});

it('shows the permissions that an update adds, and asks about each other site that may call the Moxel', async () => {
  await openWallet();
  // `permissions` is the full set after the update and `newPermissions` only the added part.
  // `SITE` is among the connections because it asks for the update; the screen leaves it out and
  // names only the other site.
  const requestState = {
    loading: false,
    newVersion: '2.0.0',
    permissions: { ...permissions, wallet_moxel: {} },
    newPermissions: { wallet_moxel: { caveats: [{ type: 'moxelIds', value: { 'npm:@lighthouse/moxel': {} } }] } },
    connections: { [SITE]: {}, 'https://ferry.example': {} },
  };
  const update = requestInstall(ApprovalType.MoxelUpdate, requestState);
  await expect.element(page.getByText('Update @lantern/moxel to 2.0.0?')).toBeVisible();
  await expect.element(page.getByText('Only these: @lighthouse/moxel')).toBeVisible();
  await expect.element(page.getByText(/^ferry\.example\./)).toBeVisible();
  // The Litecoin permission was held before the update, so it must not be listed as new. The sheet
  // is already visible, so reading the elements once is enough.
  expect(page.getByText('Litecoin').elements()).toEqual([]);
  // An update has no connection step: Approve is there at once.
  await page.getByTestId(Install.APPROVE).click();
  expect(await update).toMatchObject({ moxelId: MOXEL });

  // The empty state is enough, because a connection request is recognised by its type before its
  // state is looked at.
  const connection = requestInstall(ApprovalType.MoxelConnect, {});
  await expect.element(page.getByText(strings('moxels.wants_to_call'))).toBeVisible();
  await page.getByTestId(Install.CONNECT).click();
  await connection;
});

it('refuses to pass a recovery phrase to a Moxel', async () => {
  await openWallet();
  // The spy is kept in order to prove that no event at all reaches the Moxel.
  const call = vi.spyOn(Engine.controllerMessenger, 'call').mockImplementation((async () => null) as never);
  const { id } = ask(Field({ label: 'Words', children: Input({ name: 'words' }) }));
  await page.getByRole('textbox', { name: 'Words' }).fill(testWallets.funded.recoveryPhrase);
  await expect.element(page.getByText(strings('moxels.phrase_refused'))).toBeVisible();
  expect(call).not.toHaveBeenCalled();
  // The refused text is not stored either. The field is still null, as if nothing had been typed.
  expect(Engine.context.MoxelInterfaceController.getInterface(MOXEL, id).state).toEqual({ words: null });
});

it('refuses to pass a recovery phrase to a Moxel in two halves', async () => {
  await openWallet();
  vi.spyOn(Engine.controllerMessenger, 'call').mockImplementation((async () => null) as never);
  // The input takes its label as its name, so the two halves are separate entries in the state.
  const half = (name: string) => Field({ label: name, children: Input({ name, type: 'password' }) });
  // One half is outside the form and the other inside it. A check of one field, or of one form,
  // would not see the whole phrase.
  ask(Box({ children: [half('First'), Form({ name: 'more', children: half('Second') })] }));
  // The first six words go into one field and the rest into the other.
  const words = testWallets.funded.recoveryPhrase.split(' ');
  await page.getByLabelText('First').fill(words.slice(0, 6).join(' '));
  await page.getByLabelText('Second').fill(words.slice(6).join(' '));
  await expect.element(page.getByText(strings('moxels.phrase_refused'))).toBeVisible();
});

it('closes the dialog of a Moxel that has withdrawn it', async () => {
  await openWallet();
  const { id, answer } = ask(Text({ children: 'Sure?' }), DIALOG_APPROVAL_TYPES.confirmation);
  await expect.element(page.getByText('Sure?')).toBeVisible();
  // Only the interface is deleted; the approval is still pending and its sheet still open.
  // Answering through the interface now fails, so the dialog has to reject the approval itself.
  Engine.context.MoxelInterfaceController.deleteInterface(id);
  // 4001 is the standard code for a request that the user rejected. The expectation is set up
  // before the click so that the rejection is handled when it comes.
  const refused = expect(answer).rejects.toMatchObject({ code: 4001 });
  await page.getByTestId(Dialog.CANCEL).click();
  await refused;
});

it('names the account that a Moxel adds', async () => {
  await openWallet();
  const request = {
    id: '1',
    origin: MOXEL,
    type: ApprovalType.ShowNameMoxelAccount,
    requestData: { moxelSuggestedAccountName: 'Lantern 1' },
  };
  const answer = Engine.context.ApprovalController.addRequest(request, true);
  // The suggested name is already in the input, so it can be accepted without typing.
  await page.getByTestId(Name.ADD_ACCOUNT).click();
  expect(await answer).toEqual({ success: true, name: 'Lantern 1' });
});

const map = (element: MoxelElement, options = {}) => mapToTemplate({ element, t: strings, ...options });

// The templates are partial: `toMatchObject` ignores properties that are not listed. `center` wins
// over `crossAlignment`. A critical row colours its children, but `b` keeps its own muted colour.
// `constructor` exists on every plain object, so a careless lookup would find something; it must
// give the `Danger` icon.
it.each<[string, MoxelElement, object]>([
  ['a centred box', Box({ center: true, crossAlignment: 'end' }), { props: { alignItems: 'center' } }],
  [
    'a critical row',
    Row({
      label: 'Risk',
      variant: 'critical',
      children: [Text({ children: 'a' }), Text({ children: 'b', color: 'muted' })],
    }),
    { children: [{ props: { color: 'error-default' } }, { props: { color: 'text-alternative' } }] },
  ],
  ['a disabled button', Button({ disabled: true, variant: 'destructive' }), { props: { textColor: 'text-muted' } }],
  ['an icon', Icon({ name: 'arrow-left' }), { props: { name: 'ArrowLeft', size: 'sm' } }],
  ['an icon that is not there', Icon({ name: 'constructor' }), { props: { name: 'Danger' } }],
  ['a skeleton', Skeleton({}), { props: { width: 96, height: 22, style: { borderRadius: 6 } } }],
  ['a section', Section({ direction: 'horizontal' }), { element: 'Box', props: { padding: 4, flexDirection: 'row' } }],
])('maps %s', (_, element, template) => {
  expect(map(element)).toMatchObject(template);
});

it("renders a screen's footer buttons only where the host allows a footer", () => {
  const screen = Container({ children: [Text({ children: 'a' }), Footer({ children: Button({ children: 'Go' }) })] });
  // Looks only at the top level, where the scrolling part and the footer are siblings.
  const names = (template: { children?: unknown }) =>
    (template.children as { element: string }[]).map((child) => child.element);
  // Without `useFooter` the Moxel's footer is dropped, which suits places that have buttons of
  // their own.
  expect(names(map(screen))).toEqual(['ScrollView']);
  expect(names(map(screen, { useFooter: true }))).toEqual(['ScrollView', 'MoxelUIFooter']);
  // Content without a footer gets none, unless the host passes `onCancel`; then a Close button is
  // added and marked as not belonging to the Moxel.
  const plain = Container({ children: Text({ children: 'a' }) });
  expect(names(map(plain, { useFooter: true }))).toEqual(['ScrollView']);
  expect(map(plain, { useFooter: true, onCancel: () => undefined })).toMatchObject({
    children: [{}, { children: { props: { isMoxelAction: false }, children: 'Close' } }],
  });
});

/**
 * Both dates are on the same day and differ only in the hour, 9:05 and 19:05, so a result shows
 * which of the two was taken.
 */
const morning = new Date(2027, 2, 4, 9, 5);
const evening = new Date(2027, 2, 4, 19, 5);
const shown: PickerState = { isShown: true, step: 'date', pending: morning, committed: morning };

// Each row gives a state, the kind of picker, the event, its date and part of the next state. For
// `datetime`, setting the day makes 19:05 pending and leaves 9:05 committed until the time is set.
// Dismissing the time returns to the day; dismissing the day hides the picker and resets the
// pending date to the committed one. A `date` picker commits at once. A `set` without a date
// changes nothing.
it.each<[string, PickerState, 'date' | 'datetime', string, Date | undefined, Partial<PickerState>]>([
  [
    'the day first',
    shown,
    'datetime',
    'set',
    evening,
    { step: 'time', pending: evening, committed: morning, isShown: true },
  ],
  ['then the time', { ...shown, step: 'time' }, 'datetime', 'set', evening, { step: 'date', committed: evening }],
  [
    'back to the day',
    { ...shown, step: 'time' },
    'datetime',
    'dismissed',
    evening,
    { step: 'date', committed: morning, isShown: true },
  ],
  ['nothing', { ...shown, pending: evening }, 'datetime', 'dismissed', evening, { pending: morning, isShown: false }],
  ['a day alone', shown, 'date', 'set', evening, { committed: evening, isShown: false }],
  ['no date', shown, 'date', 'set', undefined, shown],
])('chooses %s', (_, state, kind, type, date, next) => {
  expect(answerPicker(state, kind, { type }, date)).toMatchObject(next);
});

it('formats a date by its kind', () => {
  // `year` is not a known kind and gives undefined instead of a guess.
  expect(['date', 'time', 'datetime', 'year'].map((kind) => formatDateForDisplay(morning, kind))).toEqual([
    '3/4/2027',
    '9:05 AM',
    '3/4/2027, 9:05 AM',
    undefined,
  ]);
});

// References that start with `#` stay inside the drawing. The refused ones cover a prefixed
// attribute, an outside address that ends in a fragment, a space after `url(`, an `h` written as a
// character reference, and an address without a scheme.
it.each([
  ['<svg viewBox="0 0 1 1"><path id="a" d="M0 0"/><use href="#a" fill="url(#b)"/></svg>', true],
  ['<svg><image xlink:href="https://spy.example"/></svg>', false],
  ['<svg><use href="https://spy.example#a"/></svg>', false],
  ['<svg><rect fill="url( https://spy.example)"/></svg>', false],
  ['<svg><use href="&#104;ttps://spy.example"/></svg>', false],
  ['//spy.example/a.png', false],
])('checks that %s loads nothing from outside', (markup, isOwn) => {
  expect(isSelfContained(markup)).toBe(isOwn);
});
