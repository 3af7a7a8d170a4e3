import type { HttpClient, HttpResponse } from '../http';
import { trimUrl } from '../utilities';
import { type Arguments, buildRequest, type Configuration, type Operation, type RequestArgs } from './buildRequest';

export type Operations = Record<string, Operation>;

type ParamCreator<Group extends Operations> = {
  [Name in keyof Group]: (...given: Arguments<Group[Name]['parameters']>) => RequestArgs;
};
type Fp<Group extends Operations> = {
  [Name in keyof Group]: (
    ...given: Arguments<Group[Name]['parameters']>
  ) => (client: HttpClient, basePath?: string) => Promise<HttpResponse>;
};
export type ApiGroup<Group extends Operations> = {
  [Name in keyof Group]: (...given: Arguments<Group[Name]['parameters']>) => Promise<HttpResponse>;
};

/** The base class of every group. Its own base path overrides that of the configuration. */
export class BaseAPI {
  readonly basePath: string;

  constructor(
    readonly client: HttpClient,
    readonly configuration: Configuration = {},
    basePath?: string,
  ) {
    this.basePath = basePath ?? configuration.basePath ?? '';
  }
}

/** Creates the four ways to call the operations of one back-end controller. */
export function createApiGroup<const Group extends Operations>(operations: Group) {
  const forEach = <Made>(make: (name: string) => unknown) =>
    Object.fromEntries(Object.keys(operations).map((name) => [name, make(name)])) as Made;

  const createParams = (configuration?: Configuration) =>
    forEach<ParamCreator<Group>>(
      (name) =>
        (...given: unknown[]) =>
          buildRequest(name, operations[name]!, given, configuration),
    );

  const createFp = (configuration?: Configuration) =>
    forEach<Fp<Group>>((name) => (...given: unknown[]) => {
      const { url, options } = buildRequest(name, operations[name]!, given, configuration);
      return (client: HttpClient, basePath = configuration?.basePath ?? '') =>
        client.request({ ...options, url: `${trimUrl(basePath)}${url}` });
    });

  const createCalls = (client: HttpClient, configuration?: Configuration, basePath?: string) => {
    const functions = createFp(configuration) as Record<string, (...given: unknown[]) => ReturnType<Fp<Group>[string]>>;
    return forEach<ApiGroup<Group>>(
      (name) =>
        async (...given: unknown[]) =>
          functions[name]!(...given)(client, basePath),
    );
  };

  class Api extends BaseAPI {
    constructor(client: HttpClient, configuration?: Configuration, basePath?: string) {
      super(client, configuration, basePath);
      Object.assign(this, createCalls(client, configuration, this.basePath));
    }
  }

  return {
    ParamCreator: createParams,
    Fp: createFp,
    Factory: createCalls,
    Api: Api as new (...given: ConstructorParameters<typeof BaseAPI>) => BaseAPI & ApiGroup<Group>,
  };
}
