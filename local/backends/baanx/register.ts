/*
 * Takes an applicant from an email address to a finished account. The user's phase records the
 * progress: PHONE_NUMBER, VERIFICATION, PERSONAL_INFORMATION, PHYSICAL_ADDRESS, CONSENT, then
 * undefined for a finished account. Each step stores its data on the user and moves the phase on,
 * except the identity check, whose decision is made in index.ts. The users come from the shared
 * desk, so a login sees the same phase and can send an applicant back to the open step.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import type { Surroundings } from '../backend';
import { readInput } from '../readInput';
import type { Route } from '../route';
import { createBaanxDesk } from './createBaanxDesk';
import { BaanxRefusal } from './refusal';
import type { Region } from './Sessions';
import type { CardUser } from './Users';

const Text = v.pipe(v.string(), v.nonEmpty());

/** The steps of a card application, in order. */
export function createRegistration(world: Surroundings, { readRegion, requireSecretKey }: Checks) {
  const { users } = world.use(createBaanxDesk);
  // Keyed by the consent set's own id. A set starts with the onboarding id alone and gets its user
  // id when it is linked, which is also what ends the application.
  const consents = new Map<string, { onboardingId: string; userId?: string }>();

  // Moves on only from the named step. Sending the address while the phase is still
  // PERSONAL_INFORMATION stores it but skips nothing, and sending it again at CONSENT replaces it
  // without going back.
  const finishStep = (user: CardUser, step: CardUser['phase'], next: CardUser['phase']): void => {
    // Sending an earlier step again doesn't set the application back.
    if (user.phase === step) user.phase = next;
  };

  return {
    'POST /v1/auth/register/email/send': ({ body }) => {
      const { email } = readInput(v.object({ email: v.pipe(v.string(), v.email()) }), body);
      users.sendCode(email);
      // The returned id ties the later calls to this email address.
      return { body: { contactVerificationId: users.openContact(email) } };
    },
    'POST /v1/auth/register/email/verify': (request) => {
      const sent = readInput(
        v.object({
          email: Text,
          password: v.pipe(v.string(), v.minLength(15)),
          verificationCode: Text,
          contactVerificationId: Text,
          countryOfResidence: Text,
        }),
        request.body,
      );
      const email = users.emailOfContact(sent.contactVerificationId);
      // The id must belong to the email that was sent, or a contact opened for one address could
      // be used with another.
      if (email !== sent.email) throw new BaanxRefusal(400, 'Invalid or expired contact verification ID');
      // Checked before the lookup, so only someone with the code for this email learns whether it
      // has an account.
      users.checkCode(email, sent.verificationCode);
      const known = users.find(email);
      // No phase means a finished account, so there is nothing to onboard and the client should
      // sign in instead.
      if (known && !known.phase) return { body: { onboardingId: null, hasAccount: true } };
      const { password, countryOfResidence } = sent;
      const region = readRegion(request);
      // An applicant who stopped halfway continues with the stored user. The password and region
      // sent now count only for a new one, while the country below is updated for both.
      const user = known ?? users.add({ email, password, region, phase: 'PHONE_NUMBER' });
      user.details.countryOfResidence = countryOfResidence;
      return { body: { onboardingId: user.id, hasAccount: false } };
    },
    'POST /v1/auth/register/phone/send': ({ body }) => {
      const { phoneNumber, phoneCountryCode, contactVerificationId } = readInput(
        v.object({
          phoneNumber: v.pipe(v.string(), v.regex(/^\d{4,15}$/)),
          phoneCountryCode: Text,
          contactVerificationId: Text,
        }),
        body,
      );
      users.emailOfContact(contactVerificationId);
      // The verify step rebuilds this text to find the code, so both calls must send the parts
      // alike. '49' and '1701234' give '+491701234', but '+49' would give a different receiver.
      users.sendCode(`+${phoneCountryCode}${phoneNumber}`);
      return { body: { success: true } };
    },
    'POST /v1/auth/register/phone/verify': ({ body }) => {
      const sent = readInput(
        v.object({
          onboardingId: Text,
          phoneNumber: Text,
          phoneCountryCode: Text,
          verificationCode: Text,
          contactVerificationId: Text,
        }),
        body,
      );
      users.emailOfContact(sent.contactVerificationId);
      const user = users.require(sent.onboardingId);
      const receiver = `+${sent.phoneCountryCode}${sent.phoneNumber}`;
      // With no code waiting for this number, it isn't the one the code went to. That gets its own
      // message, before the code itself is compared.
      if (!users.readCode(receiver)) throw new BaanxRefusal(400, 'Phone number does not match');
      users.checkCode(receiver, sent.verificationCode);
      user.phoneNumber = sent.phoneNumber;
      user.phoneCountryCode = sent.phoneCountryCode;
      finishStep(user, 'PHONE_NUMBER', 'VERIFICATION');
      return { body: { onboardingId: user.id, user: describeUser(user) } };
    },
    'POST /v1/auth/register/verification': ({ body }) => {
      const { onboardingId } = readInput(v.object({ onboardingId: Text }), body);
      const user = users.require(onboardingId);
      // Leads to the page that index.ts serves, which finds the applicant by this id. Asking for
      // the address changes nothing, so it can be repeated.
      return { body: { sessionUrl: `${world.originOf('papers.baanx')}/?onboardingId=${user.id}` } };
    },
    'POST /v1/auth/register/personal-details': ({ body }) => {
      const sent = readInput(
        v.object({
          onboardingId: Text,
          firstName: Text,
          lastName: Text,
          dateOfBirth: v.pipe(v.string(), v.regex(/^\d{4}-\d\d-\d\d$/)),
          countryOfNationality: Text,
          ssn: v.nullish(v.string()),
        }),
        body,
      );
      const user = users.require(sent.onboardingId);
      // Only US applicants need the number, as nine digits without dashes; a missing one becomes
      // an empty string and fails. It is checked but not stored, since the fields copied below
      // leave it out.
      if (user.region === 'us' && !/^\d{9}$/.test(sent.ssn ?? '')) throw new BaanxRefusal(422, 'Invalid SSN');
      const { firstName, lastName, dateOfBirth, countryOfNationality } = sent;
      Object.assign(user.details, { firstName, lastName, dateOfBirth, countryOfNationality });
      finishStep(user, 'PERSONAL_INFORMATION', 'PHYSICAL_ADDRESS');
      return { body: { onboardingId: user.id, user: describeUser(user) } };
    },
    'POST /v1/auth/register/address': ({ body }) => {
      // Splitting off the id keeps it out of the details, into which the rest is copied whole. The
      // schema drops unknown keys, so a client can't add fields of its own.
      const { onboardingId, ...address } = readInput(
        v.object({
          onboardingId: Text,
          addressLine1: Text,
          addressLine2: v.optional(v.string()),
          city: Text,
          zip: Text,
          usState: v.optional(v.string()),
        }),
        body,
      );
      const user = users.require(onboardingId);
      Object.assign(user.details, address);
      finishStep(user, 'PHYSICAL_ADDRESS', 'CONSENT');
      return { body: { onboardingId: user.id, user: describeUser(user) } };
    },
    'GET /v1/auth/register': ({ query }) => ({ body: describeUser(users.require(query.onboardingId ?? '')) }),
    'GET /v1/auth/register/status/:id': ({ values: [id = ''] }) => ({ body: describeUser(users.require(id)) }),
    'GET /v1/auth/settings': () => ({ body: settings }),
    'GET /v2/consent/onboarding/:id': ({ values: [id = ''] }) => {
      // The map is keyed by set id, so finding one by applicant means a search. A map keeps its
      // insertion order, so the oldest set wins if there are several.
      const found = [...consents].find(([, { onboardingId }]) => onboardingId === id);
      if (!found) throw new BaanxRefusal(404, 'Consent set not found');
      return { body: { consentSetId: found[0], ...found[1] } };
    },
    'POST /v2/consent/onboarding': (request) => {
      requireSecretKey(request);
      const { onboardingId } = readInput(v.object({ onboardingId: Text, tenantId: Text }), request.body);
      const consentSetId = randomUUID();
      consents.set(consentSetId, { onboardingId: users.require(onboardingId).id });
      return { body: { consentSetId } };
    },
    'PATCH /v2/consent/onboarding/:id': (request) => {
      requireSecretKey(request);
      const { userId } = readInput(v.object({ userId: Text }), request.body);
      const consent = consents.get(request.values[0] ?? '');
      if (!consent) throw new BaanxRefusal(404, 'Consent set not found');
      consent.userId = userId;
      // Clearing the phase finishes the account: from now on a login gives an access token instead
      // of a step. An applicant who isn't at CONSENT yet keeps their phase.
      finishStep(users.require(userId), 'CONSENT', undefined);
      return { body: { success: true } };
    },
  } satisfies Record<string, Route>;
}

/**
 * The caller passes these in because index.ts already imports this file; importing them from there
 * would make a circle.
 */
type Checks = {
  readRegion(request: Parameters<Route>[0]): Region;
  requireSecretKey(request: Parameters<Route>[0]): void;
};

/**
 * Lists what clients may see. The rest object still holds everything else, the password included,
 * and only its details and creation time are taken from it. A new field on the user therefore
 * stays hidden until it is added here.
 */
export const describeUser = ({
  id,
  email,
  phoneNumber,
  phoneCountryCode,
  phase,
  verificationState,
  ...user
}: CardUser) => ({
  id,
  email,
  phoneNumber,
  phoneCountryCode,
  phase,
  verificationState,
  ...user.details,
  createdAt: user.createdAt,
});

/**
 * The two-letter code doubles as the id. Signing up is allowed unless the last argument says
 * otherwise.
 */
const country = (iso3166alpha2: string, name: string, callingCode: string, canSignUp = true) => ({
  id: iso3166alpha2,
  iso3166alpha2,
  name,
  callingCode,
  canSignUp,
});

/**
 * The same answer for each client. Its keys are 'us' and 'intl', so the region name
 * 'international' can't be used to look up links or config.
 */
const settings = {
  countries: [
    country('DE', 'Germany', '49'),
    country('GB', 'United Kingdom', '44'),
    country('US', 'United States', '1'),
    country('AU', 'Australia', '61', false),
    country('NZ', 'New Zealand', '64', false),
    country('CH', 'Switzerland', '41', false),
  ],
  usStates: [
    { id: 'CA', name: 'California', postalAbbreviation: 'CA', canSignUp: true },
    { id: 'NY', name: 'New York', postalAbbreviation: 'NY', canSignUp: false },
  ],
  links: {
    us: { termsAndConditions: 'https://card.example/us/terms', noticeOfPrivacy: 'https://card.example/us/privacy' },
    intl: { termsAndConditions: 'https://card.example/terms' },
  },
  config: { us: { supportEmail: 'us@card.example' }, intl: { supportEmail: 'help@card.example' } },
};
