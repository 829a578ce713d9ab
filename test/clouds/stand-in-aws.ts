/*
 * Serves several AWS services from one HTTP server and tells them apart by the credential scope in
 * the signature, or by the path for sign-in calls, which carry none. Each request is noted, may be
 * held up by `beforeAnswer`, and is then answered from `world`, which tests change between or
 * during requests. Sessions issued by STS or by the sign-in land in `world.sessions`, and both the
 * later requests and `identify` check against that set. An answer is an object for JSON or a
 * string for XML.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { answerInTrouble, type Trouble } from "./troubles.ts";

// A stand-in for AWS on the loopback address. Clients find it by `AWS_ENDPOINT_URL`. It knows users by their
// keys alone, and checks no signature.

type Answer = { readonly status?: number; readonly body: object | string };

/**
 * What `serve` has read from a request. Service, region and key come from the signature's scope;
 * without one the service is "sign-in" and the other two are empty.
 */
type AskedFor = {
  readonly service: string;
  readonly region: string;
  readonly accessKeyId: string;
  readonly method: string;
  readonly url: URL;
  readonly parameters: URLSearchParams;
  readonly body: string;
  readonly bearer: string;
};

/**
 * In milliseconds, unlike the `expiresIn` of the sign-in answers, which counts seconds.
 */
const hour = 3_600_000;

/**
 * A failure of the JSON services. `serve` also copies `code` into the header "x-amzn-errortype",
 * so an object with an error status needs that field.
 */
const fail = (status: number, code: string, message: string): Answer => ({
  status,
  body: { __type: code, code, message },
});

/**
 * Nests by key: `{ Error: { Code: "X" } }` becomes `<Error><Code>X</Code></Error>`. Text goes in
 * as it stands, without escaping, so values must hold no markup characters.
 */
const toXml = (value: unknown): string =>
  typeof value === "object" && value !== null
    ? Object.entries(value)
        .map(([name, inner]) => `<${name}>${toXml(inner)}</${name}>`)
        .join("")
    : String(value);

/** What it holds. Tests change it as they go. */
const createWorld = () => ({
  regions: ["eu-north-1", "us-east-1"],
  /** The names of clusters by region. */
  clusters: { "eu-north-1": ["blue"] } as Record<string, readonly string[]>,
  /** The API server of all clusters, and its certificate in base64. */
  clusterEndpoint: "https://127.0.0.1:1",
  certificateAuthority: "",
  /** The clusters that nobody can be told about. */
  unreadable: new Set<string>(),
  /** The clusters that are not ready yet. */
  creating: new Set<string>(),
  /** How many of the next questions about a cluster are too many, by its name. */
  throttled: new Map<string, number>(),
  mayListRegions: true,
  forbiddenRegions: new Set<string>(),
  hangingRegions: new Set<string>(),
  failingRegions: new Set<string>(),
  /** Whose temporary credentials are still good, by their session tokens. */
  sessions: new Set<string>(),
  /** The code that the device shows. */
  mfaCode: "123456",
  /** Whether the user has confirmed the sign-in in his browser. */
  isSignInConfirmed: false,
  /** The names of the accounts that one may use who has signed in. */
  accounts: ["Production"] as readonly string[],
  /** The access tokens of those who have signed in. */
  signIns: new Set<string>(),
  /** What keeps it from answering where clusters are, and which regions there are. */
  trouble: undefined as Trouble | undefined,
  /** What happens while it is asked, as "sts us-east-1 AssumeRole". */
  beforeAnswer: async (_request: string): Promise<unknown> => undefined,
});

export type AwsWorld = ReturnType<typeof createWorld>;

export const startStandInAws = async () => {
  const world = createWorld();
  const requests: string[] = [];
  let issued = 0;

  // The first call gives "session-1" with the key "ASIA1", and the counter is shared by STS and
  // the sign-in, so no two sessions are alike. The expiration is only told to the client. A
  // session ends here when a test takes its token out of `world.sessions`.
  const issueSession = () => {
    issued += 1;
    const sessionToken = `session-${issued}`;
    world.sessions.add(sessionToken);

    return {
      accessKeyId: `ASIA${issued}`,
      secretAccessKey: `secret-of-session-${issued}`,
      sessionToken,
      expiration: Date.now() + hour,
    };
  };

  const answerSts = ({ accessKeyId, parameters }: AskedFor): Answer => {
    const action = parameters.get("Action") ?? "";

    // Wraps an outcome as STS does, with the action in both names: "GetCallerIdentityResponse"
    // around "GetCallerIdentityResult".
    const succeed = (outcome: object): Answer => ({
      body: `<${action}Response xmlns="https://sts.amazonaws.com/doc/2011-06-15/">${toXml({
        [`${action}Result`]: outcome,
        ResponseMetadata: { RequestId: "1" },
      })}</${action}Response>`,
    });

    if (action === "GetCallerIdentity") {
      return succeed({
        Arn: "arn:aws:iam::111122223333:user/anna",
        UserId: accessKeyId,
        Account: "111122223333",
      });
    }

    // The code is checked only where the request names a device. Any action other than
    // GetCallerIdentity then gets a new session, whichever role it asks for.
    if (parameters.has("SerialNumber") && parameters.get("TokenCode") !== world.mfaCode) {
      return failInXml(
        403,
        "AccessDenied",
        "MultiFactorAuthentication failed with invalid MFA one time pass code.",
      );
    }

    // XML carries the expiration as an ISO date, so it is taken apart from the rest. The role
    // credentials of the sign-in keep the milliseconds.
    const { expiration, ...session } = issueSession();

    return succeed({
      Credentials: {
        AccessKeyId: session.accessKeyId,
        SecretAccessKey: session.secretAccessKey,
        SessionToken: session.sessionToken,
        Expiration: new Date(expiration).toISOString(),
      },
    });
  };

  const failInXml = (status: number, code: string, message: string): Answer => ({
    status,
    body: `<ErrorResponse xmlns="https://sts.amazonaws.com/doc/2011-06-15/">${toXml({
      Error: { Type: "Sender", Code: code, Message: message },
      RequestId: "1",
    })}</ErrorResponse>`,
  });

  // What is wrong with a region comes before what is wrong with a cluster, so a forbidden region
  // refuses its list and its clusters alike.
  const answerEks = async ({ region, url }: AskedFor): Promise<Answer> => {
    if (world.hangingRegions.has(region)) {
      // Never settles, so the client waits until it gives up or `stop` cuts the connection.
      return new Promise(() => {});
    }

    if (world.forbiddenRegions.has(region)) {
      return fail(403, "AccessDeniedException", "An explicit deny in a service control policy");
    }

    if (world.failingRegions.has(region)) {
      return fail(400, "InvalidRequestException", "Out of order");
    }

    const names = world.clusters[region] ?? [];
    // "/clusters/blue" splits into an empty part, "clusters" and "blue". For "/clusters" the name
    // is undefined, and the request falls through to the list at the end.
    const [, , name] = url.pathname.split("/");

    const throttled = world.throttled.get(name ?? "");

    // Counts down with each refusal: a cluster set to 2 answers 429 twice, and at 0 the third
    // question goes through.
    if (name && throttled) {
      world.throttled.set(name, throttled - 1);

      return fail(429, "ThrottlingException", "Rate exceeded");
    }

    if (name && world.unreadable.has(name)) {
      return fail(400, "InvalidRequestException", "Out of order");
    }

    if (name && world.creating.has(name)) {
      const arn = `arn:aws:eks:${region}:111122223333:cluster/${name}`;

      // No endpoint and no certificate, as a cluster in the making has none yet.
      return { body: { cluster: { name, arn, status: "CREATING" } } };
    }

    if (name) {
      return {
        body: {
          cluster: {
            name,
            arn: `arn:aws:eks:${region}:111122223333:cluster/${name}`,
            endpoint: world.clusterEndpoint,
            certificateAuthority: { data: world.certificateAuthority },
            status: "ACTIVE",
          },
        },
      };
    }

    // Pages of 100, with the next start as the token. Of 150 names the first answer holds 100 and
    // the token "100"; the second holds 50 and no token, which ends the list.
    const start = Number(url.searchParams.get("nextToken") ?? 0);
    const end = start + 100;

    return {
      body: {
        clusters: names.slice(start, end),
        ...(end < names.length && { nextToken: String(end) }),
      },
    };
  };

  // Gives undefined for a path that is not part of the sign-in, and `answer` then goes on to the
  // other services.
  const answerSignIn = ({ url, bearer, body }: AskedFor): Answer | undefined => {
    const path = url.pathname;

    if (path === "/client/register") {
      return { body: { clientId: "some-client", clientSecret: "some-client-secret" } };
    }

    if (path === "/device_authorization") {
      // A portal counts as missing when its address contains "no-such".
      return JSON.parse(body).startUrl.includes("no-such")
        ? fail(400, "InvalidRequestException", "No such portal")
        : {
            body: {
              deviceCode: "some-device-code",
              userCode: "ABCD-EFGH",
              verificationUri: "https://device.sso.example/",
              verificationUriComplete: "https://device.sso.example/?user_code=ABCD-EFGH",
              expiresIn: 600,
              interval: 1,
            },
          };
    }

    if (path === "/token") {
      // Clients ask again and again with the device code. They get this error until a test sets
      // `isSignInConfirmed`.
      if (!world.isSignInConfirmed) {
        return fail(400, "AuthorizationPendingException", "Not yet");
      }

      // Numbered by how many are signed in: "sign-in-1" for an empty set, "sign-in-2" after that.
      const accessToken = `sign-in-${world.signIns.size + 1}`;
      world.signIns.add(accessToken);

      return { body: { accessToken, expiresIn: 8 * 3600, tokenType: "Bearer" } };
    }

    if (!/^\/(?:assignment|federation)\//.test(path)) {
      return undefined;
    }

    // Registration and the device flow are answered above, as there is no access token yet at that
    // point. From here on one is required.
    if (!world.signIns.has(bearer)) {
      return fail(401, "UnauthorizedException", "Session token not found or invalid");
    }

    if (path === "/assignment/accounts") {
      return {
        body: {
          accountList: world.accounts.map((accountName, index) => ({
            accountId: String(111122223333 + index),
            accountName,
          })),
        },
      };
    }

    // Every account has the same two roles. Any other path that gets this far is taken as a
    // request for the credentials of a role.
    return path === "/assignment/roles"
      ? { body: { roleList: [{ roleName: "Admin" }, { roleName: "Reader" }] } }
      : { body: { roleCredentials: issueSession() } };
  };

  // The sign-in goes first, since its paths alone mark it. The session is checked next, before any
  // service looks at the request.
  const answer = async (asked: AskedFor, sessionToken: string | undefined): Promise<Answer> => {
    const signIn = answerSignIn(asked);

    if (signIn) {
      return signIn;
    }

    // A request without a session token passes, as one with lasting keys does. One with a token
    // that is not in the set counts as expired, in XML for STS and in JSON for the rest.
    if (sessionToken && !world.sessions.has(sessionToken)) {
      const message = "The security token included in the request is expired";

      return asked.service === "sts"
        ? failInXml(403, "ExpiredToken", message)
        : fail(403, "ExpiredTokenException", message);
    }

    if (asked.service === "sts") {
      return answerSts(asked);
    }

    if (asked.service === "eks") {
      return answerEks(asked);
    }

    if (asked.service === "ecr") {
      // The decoded token has the form user:password, and its password names the key and the
      // region that asked, so a test can tell where a login came from.
      const login = `AWS:${asked.accessKeyId} in ${asked.region}`;

      return { body: { authorizationData: [{ authorizationToken: btoa(login) }] } };
    }

    // Whatever service is left is answered with the list of regions.
    return world.mayListRegions
      ? {
          body: {
            Regions: world.regions.map((RegionName) => ({
              RegionName,
              RegionOptStatus: "ENABLED_BY_DEFAULT",
            })),
          },
        }
      : fail(403, "AccessDeniedException", "Not authorized to perform: account:ListRegions");
  };

  const serve = async (request: IncomingMessage, response: ServerResponse) => {
    const body = await text(request);
    const url = new URL(request.url ?? "/", "http://aws");
    // The scope reads key, day, region, service.
    // "Credential=ASIA1/day/eu-north-1/eks/aws4_request" gives "ASIA1", "eu-north-1" and "eks";
    // the day is skipped.
    const scope = /Credential=([^/]+)\/[^/]+\/([^/]+)\/([^/]+)/.exec(
      request.headers.authorization ?? "",
    );
    const [, accessKeyId = "", region = "", service = "sign-in"] = scope ?? [];
    const parameters = new URLSearchParams(body);
    // STS names its action in the form body, the others are known by their path. Empty parts fall
    // out, so a sign-in call reads "sign-in /token".
    const asked = [service, region, parameters.get("Action") ?? url.pathname].filter(Boolean);
    requests.push(asked.join(" "));
    // Awaited before the answer is worked out, so what a test changes in there already counts for
    // this request.
    await world.beforeAnswer(asked.join(" "));

    const { status = 200, body: answered } = await answer(
      {
        service,
        region,
        accessKeyId,
        method: request.method ?? "GET",
        url,
        parameters,
        body,
        bearer: String(request.headers["x-amz-sso_bearer_token"] ?? ""),
      },
      request.headers["x-amz-security-token"] as string | undefined,
    );

    // STS, ECR and the sign-in stay out of trouble. The answer has been worked out by now, so a
    // throttled cluster has counted down all the same.
    if (world.trouble && (service === "eks" || service === "account")) {
      answerInTrouble(response, world.trouble, JSON.stringify(answered));

      return;
    }

    const isXml = typeof answered === "string";
    const errorCode =
      status === 200 || isXml ? {} : { "x-amzn-errortype": (answered as { code: string }).code };
    response
      .writeHead(status, { "content-type": isXml ? "text/xml" : "application/json", ...errorCode })
      .end(isXml ? answered : JSON.stringify(answered));
  };

  const server = createServer((request, response) => void serve(request, response));
  await once(server.listen(0, "127.0.0.1"), "listening");
  const { port } = server.address() as AddressInfo;

  /** Says who shows this token to a cluster, which trusts the word of AWS. */
  const identify = (token: string) => {
    // The token is a prefix and a presigned STS address in base64url. `URL.parse` gives null
    // instead of throwing, so a token that holds no address ends as undefined.
    const url = URL.parse(Buffer.from(token.replace("k8s-aws-v1.", ""), "base64url").toString());
    const read = (name: string) => url?.searchParams.get(`X-Amz-${name}`);
    const session = read("Security-Token");

    // The name is the access key id, the part of the credential before its first slash. A session
    // that has been taken out of the set is no longer let in.
    return url?.hostname.startsWith("sts.") && (!session || world.sessions.has(session))
      ? { name: read("Credential")?.split("/")[0] ?? "", groups: ["system:masters"] }
      : undefined;
  };

  return {
    world,
    /** Each as its service, its region and what was asked for: "eks eu-north-1 /clusters". */
    requests,
    identify,
    endpoint: `http://127.0.0.1:${port}`,
    stop: () => {
      // Open connections are cut first, as a request to a hanging region would otherwise keep the
      // server from closing.
      server.closeAllConnections();
      server.close();
    },
  };
};
