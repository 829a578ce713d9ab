import { OstrelSDKException } from "#account/platform-errors/contracts.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { ServiceClient } from "./client-contract.ts";
import { getMessage, type StatusMap, throwExpected } from "./throw-expected.ts";

/** The base of all services. */
export class Base {
  readonly ostrelPlatformClient: ServiceClient;

  constructor(ostrelPlatformClient: ServiceClient) {
    this.ostrelPlatformClient = ostrelPlatformClient;
  }
}

type Verb = "get" | "delete" | "post" | "put" | "patch";

/** One operation of the platform's API, whose answer is an `Answer`. */
export type Operation<Answer> = {
  readonly verb: Verb;
  /** With all values encoded. */
  readonly path: string;
  readonly body?: unknown;
  readonly options?: Readonly<Record<string, unknown>>;
  /** What the statuses mean. Errors of "direct" ones reach the caller as they come. */
  readonly errors?: StatusMap | "direct";
  readonly toAnswer?: (body: never) => Answer;
};

/** A value is one part of the path, whatever is in it. */
const encode = (verb: Verb) => (value: string) => {
  if (value === "." || value === "..") {
    throw new Error(`"${value}" can't be part of an address`);
  }

  if (verb === "delete" && value === "") {
    // Without its last part, the path is that of all things of the kind.
    throw new Error("What is to be deleted has no name");
  }

  return encodeURIComponent(value);
};

type Values = readonly (string | number | undefined)[];

const forVerb =
  (verb: Verb) =>
  <Answer = unknown>(texts: TemplateStringsArray, ...values: Values): Operation<Answer> => ({
    verb,
    path: String.raw(
      { raw: texts },
      ...values.map((value = "") => String(value)).map(encode(verb)),
    ),
  });

// `get<Space>`/spaces/${name}``

export const get = forVerb("get");
export const remove = forVerb("delete");
export const post = forVerb("post");
export const put = forVerb("put");
export const patch = forVerb("patch");

/** The answer of operations of which only the success matters. */
export const nothing = { toAnswer: () => {} };

/** Makes exceptions that say what the platform has said. */
export const saying =
  (Exception: new (message?: string, rawException?: unknown) => Error): StatusMap[number] =>
  (response) =>
    new Exception(getMessage(response), response);

export const perform = async <Answer>(
  client: ServiceClient,
  { verb, path, body, options = {}, errors, toAnswer }: Operation<Answer>,
): Promise<Answer> => {
  const request = async () => {
    const { apiEndpointAddress, fetch } = client;
    const address = `${apiEndpointAddress}${path}`;

    return verb === "get" || verb === "delete"
      ? fetch[verb](address, options)
      : fetch[verb](address, body, options);
  };
  const answer = errors === "direct" ? await request() : await throwExpected(request, errors);

  return (toAnswer ? toAnswer(answer as never) : answer) as Answer;
};

type OperationMakers = Readonly<Record<string, (...args: never) => Operation<unknown>>>;

type AnswerOf<Maker> = Maker extends (...args: never) => Operation<infer Answer> ? Answer : never;

type Methods<Makers extends OperationMakers> = {
  readonly [Name in keyof Makers]: (
    ...args: Parameters<Makers[Name]>
  ) => Promise<AnswerOf<Makers[Name]>>;
};

type MethodsOnSelf<Makers extends OperationMakers> = {
  readonly [Name in keyof Makers]: (
    ...args: Parameters<Makers[Name]> extends [string, ...infer Others] ? Others : never
  ) => Promise<AnswerOf<Makers[Name]>>;
};

export const getOwnUsername = async (client: ServiceClient): Promise<string> => {
  const claims = await client.getDecodedAccessToken();

  if (!claims?.preferred_username) {
    throw new OstrelSDKException(undefined, "no access token or no preferred_username");
  }

  return claims.preferred_username;
};

/**
 * The class of a service, with a method for each operation of a table. Those of the second table concern the
 * signed-in user, whose name they are given first.
 */
export const createService = <
  Makers extends OperationMakers,
  OwnMakers extends OperationMakers = Record<never, never>,
>(
  makers: Makers,
  ownMakers?: OwnMakers,
) => {
  class Service extends Base {}

  const addMethods = (
    operations: OperationMakers,
    getFirst: (client: ServiceClient) => MaybePromise<readonly string[]>,
  ) => {
    for (const [name, createOperation] of Object.entries(operations)) {
      const create: (...args: readonly unknown[]) => Operation<unknown> = createOperation as never;

      Object.defineProperty(Service.prototype, name, {
        async value(this: Service, ...args: readonly unknown[]) {
          const client = this.ostrelPlatformClient;

          return perform(client, create(...(await getFirst(client)), ...args));
        },
      });
    }
  };

  addMethods(makers, () => []);
  addMethods(ownMakers ?? {}, async (client) => [await getOwnUsername(client)]);

  return Service as unknown as new (
    client: ServiceClient,
  ) => Base & Methods<Makers> & MethodsOnSelf<OwnMakers>;
};
