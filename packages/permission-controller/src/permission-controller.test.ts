/*
 * Runs the permission controller together with real approval and subject metadata controllers,
 * joined by a test messenger, so that calls between them are tested too. Each test builds its own
 * set of controllers and grants permissions directly or through a pending approval. The
 * specifications are small: one restricted method limited by a host list, and one endowment for
 * Moxels.
 */
import { ApprovalController, type ApprovalControllerActions } from '@nembra/approval-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  PermissionController,
  type PermissionControllerActions,
  type PermissionsRequest,
  PermissionType,
  type RestrictedMethod,
  SubjectMetadataController,
  type SubjectMetadataControllerActions,
  SubjectType,
} from './index';

const MOXEL = 'npm:tide';
const SITE = 'https://harbor.example';
const HOSTS = 'hosts';

function setUp() {
  const root = new TestRootMessenger<
    ApprovalControllerActions | PermissionControllerActions | SubjectMetadataControllerActions
  >();
  const approvals = new ApprovalController({ messenger: root.createChild('ApprovalController') as never });
  // The limit of 2 is small enough for the last test to exceed it with a few origins.
  const subjects = new SubjectMetadataController({
    messenger: root.createChild('SubjectMetadataController', {
      actions: ['PermissionController:hasPermissions'],
    }) as never,
    subjectCacheLimit: 2,
  });
  const fetchPage = vi.fn<RestrictedMethod>(({ params }) => `page of ${params}`);
  const permissions = new PermissionController({
    messenger: root.createChild('PermissionController', {
      actions: [
        'ApprovalController:addRequest',
        'ApprovalController:hasRequest',
        'ApprovalController:acceptRequest',
        'ApprovalController:rejectRequest',
        'SubjectMetadataController:getSubjectMetadata',
      ],
    }) as never,
    caveatSpecifications: {
      [HOSTS]: {
        type: HOSTS,
        validator: ({ value }) => {
          if (!Array.isArray(value)) throw new Error('No list');
        },
        // Checks the parameter before the wrapped method runs, so a refused call never reaches the
        // implementation.
        decorator:
          (method, { value }) =>
          (request) => {
            if (!(value as unknown[]).includes(request.params)) throw new Error('Not this host');
            return method(request);
          },
        // Appends without removing duplicates, so the expected lists below depend on the order:
        // held hosts first, then added ones.
        merger: (held, added) => [...(held as string[]), ...(added as string[])],
      },
    },
    permissionSpecifications: {
      fetch_page: {
        permissionType: PermissionType.RestrictedMethod,
        targetName: 'fetch_page',
        allowedCaveats: [HOSTS],
        methodImplementation: fetchPage,
      },
      'endowment:tides': {
        permissionType: PermissionType.Endowment,
        targetName: 'endowment:tides',
        subjectTypes: [SubjectType.Moxel],
        endowmentGetter: ({ origin }) => [`tides of ${origin}`],
      },
    },
    unrestrictedMethods: [],
  });
  // The endowment is limited by subject type, so the Moxel needs its metadata before anything is
  // granted to it.
  subjects.addSubjectMetadata({ origin: MOXEL, subjectType: SubjectType.Moxel });
  // Without hosts the permission is granted with no caveats at all, which is what the endowment
  // needs.
  const grant = (origin: string, name: string, hosts?: string[]) =>
    permissions.grantPermissions({
      subject: { origin },
      approvedPermissions: { [name]: hosts ? { caveats: [{ type: HOSTS, value: hosts }] } : {} },
    });
  return { approvals, subjects, permissions, fetchPage, grant };
}

it('runs a restricted method only for origins with its permission, within its caveats', async () => {
  const { permissions, fetchPage, grant } = setUp();
  const run = (origin: string, host: string) => permissions.executeRestrictedMethod(origin, 'fetch_page', host);
  // The method exists but nothing is granted yet, so the code differs from the one expected below
  // for names that are no restricted method.
  await expect(run(SITE, 'reef')).rejects.toMatchObject({ code: 4100 });
  grant(SITE, 'fetch_page', ['reef']);
  expect(await run(SITE, 'reef')).toBe('page of reef');
  await expect(run(SITE, 'vault')).rejects.toThrow('Not this host');
  // The first name is a permission but not a method; the second exists on every plain object, so a
  // lookup that accepts inherited properties would find it.
  for (const name of ['endowment:tides', 'constructor']) {
    await expect(permissions.executeRestrictedMethod(SITE, name)).rejects.toMatchObject({ code: -32601 });
  }
  // Of all the calls above only the one for "reef" may arrive, and with the caller's origin in its
  // context.
  expect(fetchPage).toHaveBeenCalledExactlyOnceWith({
    method: 'fetch_page',
    params: 'reef',
    context: { origin: SITE },
  });
});

it('gives an endowment only to subjects of an allowed type', () => {
  const { permissions, grant } = setUp();
  expect(() => grant(SITE, 'endowment:tides')).toThrow('cannot hold');
  expect(permissions.getEndowments(MOXEL, 'endowment:tides')).toBeUndefined();
  grant(MOXEL, 'endowment:tides');
  expect(permissions.getEndowments(MOXEL, 'endowment:tides')).toEqual(['tides of npm:tide']);
  // The cast lets a bare string through the types, so that the caveat's validator has to refuse
  // it.
  expect(() => grant(SITE, 'fetch_page', 'reef' as never)).toThrow('No list');
  // The Moxel has the first permission but not the second. Revoking one by one would already have
  // removed the first when the second fails, which the next check would notice.
  expect(() => permissions.revokePermissions({ [MOXEL]: ['endowment:tides', 'fetch_page'] })).toThrow('no permission');
  expect(permissions.hasPermission(MOXEL, 'endowment:tides')).toBe(true);
});

it('asks to add to existing permissions, and grants nothing that was not requested', async () => {
  const { approvals, permissions, grant } = setUp();
  grant(SITE, 'fetch_page', ['reef']);
  const caveats = [{ type: HOSTS, value: ['lagoon'] }];
  // Not awaited here: the promise settles only after the request is answered, so awaiting it now
  // would hang the test.
  const answer = permissions.requestPermissionsIncremental({ origin: SITE }, { fetch_page: { caveats } });
  // Read without waiting, so the approval must already be pending when the request method returns
  // its promise.
  const [approval] = Object.values(approvals.state.pendingApprovals);
  const request = approval!.requestData as unknown as PermissionsRequest;
  // The held "reef" and the new "lagoon" appear together under permissions, while added has
  // "lagoon" alone.
  expect(request).toMatchObject({
    metadata: { id: approval!.id, origin: SITE, isIncremental: true },
    permissions: { fetch_page: { caveats: [{ value: ['reef', 'lagoon'] }] } },
    added: { fetch_page: { caveats } },
  });
  // The refused answer must leave the request open, because the next step accepts the same one.
  await expect(
    permissions.acceptPermissionsRequest({ ...request, permissions: { 'endowment:tides': {} } }),
  ).rejects.toThrow('was not asked for');
  await permissions.acceptPermissionsRequest(request);
  await answer;
  expect(permissions.getCaveat(SITE, 'fetch_page', HOSTS)?.value).toEqual(['reef', 'lagoon']);
});

it('forgets the metadata of origins without permissions, and keeps the others', () => {
  const { subjects, grant } = setUp();
  grant(SITE, 'fetch_page', ['reef']);
  // With the Moxel added in the setup, "a" pushes out the Moxel, "b" pushes the site out of the
  // set but not out of the state, and "c" pushes out "a". That leaves the site, "b" and "c".
  for (const origin of [SITE, 'a', 'b', 'c']) subjects.addSubjectMetadata({ origin });
  expect(Object.keys(subjects.state.subjectMetadata).sort()).toEqual(['b', 'c', SITE].sort());
});
