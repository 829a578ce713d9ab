import { randomUUID } from "node:crypto";
import type { AnswerOfHost, AskedForByHost } from "./stand-in-internet.ts";

// A stand-in for Azure's sign-in and management. A code for a token is the name of who signs in.

type Cluster = { readonly group: string; readonly name: string; readonly location: string };

/**
 * A tenant's key in `world.tenants` is its id, which also appears in sign-in paths and in tokens.
 */
type Tenant = {
  readonly name: string;
  /** The names of their subscriptions, by id. */
  readonly subscriptions: Readonly<Record<string, string>>;
};

const toBase64 = (text: string) => Buffer.from(text).toString("base64");
/**
 * For the parts of an ID token and for `client_info`, which take the URL-safe alphabet without
 * padding. Kubeconfigs use the plain one above.
 */
const toUrlBase64 = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url");

/** What it holds. Tests change it as they go. */
const createWorld = () => ({
  /** Who may sign in, with his tenants. The first is his own. */
  people: { anna: ["tenant-one", "tenant-two"] } as Record<string, readonly string[]>,
  tenants: {
    "tenant-one": { name: "One", subscriptions: { "sub-one": "Production" } },
    "tenant-two": { name: "Two", subscriptions: { "sub-two": "Tests" } },
  } as Record<string, Tenant>,
  clusters: {
    "sub-one": [{ group: "blue-group", name: "blue", location: "northeurope" }],
    "sub-two": [{ group: "red-group", name: "red", location: "westeurope" }],
  } as Record<string, readonly Cluster[]>,
  /** The host of all clusters, and its certificate as a PEM text. */
  clusterHost: "cluster.azmk8s.io",
  certificateAuthority: "some authority",
  /** Who the clusters know by a certificate, in the words of a kubeconfig. Without one they take tokens alone. */
  clientCertificate: undefined as { certificate: string; key: string } | undefined,
  hasLocalAccounts: true,
  mayBeAdministrator: true,
  /** Of tokens, in seconds. */
  lifetime: 3600,
  /** The refresh tokens that still work. */
  sessions: new Set<string>(),
  /** The secrets of programs, by their ids. */
  secrets: { "some-program": "some-secret" } as Record<string, string>,
  isDown: false,
});

export type AzureWorld = ReturnType<typeof createWorld>;

export const createStandInAzure = () => {
  const world = createWorld();
  /** Whom a token stands for, in which tenant. */
  const tokens = new Map<string, { readonly person: string; readonly tenantId: string }>();

  // Gives out an access token, a refresh token and an ID token together, for people and programs
  // alike.
  const issue = (person: string, authorityTenant: string, scope: string): AnswerOfHost => {
    // Somebody who is not among the people, such as a program, is at home in the tenant he signs
    // in to.
    const [home = ""] = world.people[person] ?? [authorityTenant];
    // A path that names no known tenant, such as "common", leads to the home tenant: "anna" gets
    // "tenant-one" there, but "tenant-two" when the path says so.
    const tenantId = authorityTenant in world.tenants ? authorityTenant : home;
    const token = `token-${randomUUID()}`;
    tokens.set(token, { person, tenantId });
    // The name is read back from between the first two hyphens when the token is used, so a person
    // who refreshes needs a name without a hyphen.
    const session = `session-${person}-${randomUUID()}`;
    world.sessions.add(session);

    // The lifetime is only told to the client, as an access token stays in `tokens` for good. The
    // ID token says "none" as its algorithm and ends in a dot with no signature after it.
    return {
      body: {
        token_type: "Bearer",
        scope,
        expires_in: world.lifetime,
        ext_expires_in: world.lifetime,
        access_token: token,
        refresh_token: session,
        client_info: toUrlBase64({ uid: person, utid: home }),
        id_token: `${toUrlBase64({ alg: "none" })}.${toUrlBase64({
          iss: `https://login.microsoftonline.com/${tenantId}/v2.0`,
          aud: "04b07795-8ddb-461a-bbee-02f9e1bf7b46",
          oid: person,
          tid: tenantId,
          sub: person,
          preferred_username: `${person}@example.com`,
          exp: Math.floor(Date.now() / 1000) + 3600,
        })}.`,
      },
    };
  };

  const refuse = (error: string): AnswerOfHost => ({
    status: 400,
    body: { error, error_description: `AADSTS70000: ${error}`, error_codes: [70_000] },
  });

  const answerSignIn = ({ method, url, body }: AskedForByHost): AnswerOfHost => {
    const [, tenant = ""] = url.pathname.split("/");

    if (world.isDown) {
      return { status: 503 };
    }

    // Has to come before the check for GET, which would answer this path with the OpenID
    // configuration.
    if (url.pathname.endsWith("/discovery/instance")) {
      return {
        body: {
          tenant_discovery_endpoint: `https://login.microsoftonline.com/${tenant}/v2.0/.well-known/openid-configuration`,
          metadata: [
            {
              preferred_network: "login.microsoftonline.com",
              preferred_cache: "login.windows.net",
              aliases: ["login.microsoftonline.com", "login.windows.net", "login.microsoft.com"],
            },
          ],
        },
      };
    }

    if (method === "GET") {
      // Built from the host that was asked, so the custom host refers to itself and not to
      // Microsoft's.
      const origin = `https://${url.host}/${tenant}`;

      return {
        body: {
          issuer: `${origin}/v2.0`,
          authorization_endpoint: `${origin}/oauth2/v2.0/authorize`,
          token_endpoint: `${origin}/oauth2/v2.0/token`,
          jwks_uri: `${origin}/discovery/v2.0/keys`,
        },
      };
    }

    const parameters = new URLSearchParams(body);
    const scope = parameters.get("scope") ?? "";

    switch (parameters.get("grant_type")) {
      case "authorization_code":
        return issue(parameters.get("code") ?? "", tenant, scope);
      case "refresh_token": {
        const session = parameters.get("refresh_token") ?? "";

        // The old refresh token stays in the set when a new one is issued, so both work until a
        // test removes them.
        return world.sessions.has(session)
          ? issue(session.split("-")[1] ?? "", tenant, scope)
          : refuse("invalid_grant");
      }
      // Any other grant is checked by the program's secret. An unknown program gives undefined,
      // which is not equal to the null of a secret that was left out, so it is refused.
      default: {
        const program = parameters.get("client_id") ?? "";

        return world.secrets[program] === parameters.get("client_secret")
          ? issue(program, tenant, scope)
          : refuse("invalid_client");
      }
    }
  };

  // Sent as JSON, which a YAML parser reads as well. Without a client certificate the user has an
  // empty `exec`, so the file alone lets nobody in.
  const createKubeconfig = () => {
    const { certificate, key } = world.clientCertificate ?? {};

    return {
      clusters: [
        { cluster: { "certificate-authority-data": toBase64(world.certificateAuthority) } },
      ],
      users: [
        {
          user: certificate
            ? { "client-certificate-data": certificate, "client-key-data": key }
            : { exec: {} },
        },
      ],
    };
  };

  const answerManagement = ({ method, url, headers }: AskedForByHost): AnswerOfHost => {
    const user = tokens.get(headers.authorization?.replace("Bearer ", "") ?? "");
    // "/subscriptions/sub-one/providers" gives "sub-one" as the id. "/subscriptions" leaves it
    // empty, which asks for the list.
    const [, , subscriptionId = "", ...rest] = url.pathname.split("/");

    // Being down wins over a bad token: 503 comes first, then 401.
    if (world.isDown || !user) {
      return { status: world.isDown ? 503 : 401 };
    }

    if (url.pathname === "/tenants") {
      // Lists all tenants of the person, whichever one the token was issued for. A program sees
      // just the tenant of its token.
      const ids = world.people[user.person] ?? [user.tenantId];

      return {
        body: {
          value: ids.map((tenantId) => ({ tenantId, displayName: world.tenants[tenantId]?.name })),
        },
      };
    }

    const { subscriptions = {} } = world.tenants[user.tenantId] ?? {};

    if (!subscriptionId) {
      return {
        body: {
          value: Object.entries(subscriptions).map(([id, displayName]) => ({
            subscriptionId: id,
            displayName,
            tenantId: user.tenantId,
          })),
        },
      };
    }

    // A subscription of another tenant is as unknown as one that doesn't exist, even if the same
    // person may sign in there.
    if (!Object.hasOwn(subscriptions, subscriptionId)) {
      return { status: 404, body: { error: { code: "SubscriptionNotFound" } } };
    }

    // Every GET below a subscription gives its clusters, whatever the rest of the path says. Other
    // methods ask for credentials.
    if (method === "GET") {
      return {
        body: {
          value: (world.clusters[subscriptionId] ?? []).map(({ group, name, location }) => ({
            // As Azure writes it.
            id: `/subscriptions/${subscriptionId}/resourcegroups/${group}/providers/Microsoft.ContainerService/managedClusters/${name}`,
            name,
            location,
            type: "Microsoft.ContainerService/ManagedClusters",
            properties: {
              fqdn: world.clusterHost,
              provisioningState: "Succeeded",
              servicePrincipalProfile: { clientId: "msi" },
            },
          })),
        },
      };
    }

    // The last part of the path tells the administrator's credentials from the user's. Both get
    // the same kubeconfig, and only the administrator's can be refused.
    const isForAdministrators = rest.at(-1) === "listClusterAdminCredential";

    if (isForAdministrators && !world.hasLocalAccounts) {
      return {
        status: 400,
        body: {
          code: "BadRequest",
          message:
            "Getting static credential is not allowed because this cluster is set to disable local accounts.",
        },
      };
    }

    return isForAdministrators && !world.mayBeAdministrator
      ? { status: 403, body: { error: { code: "AuthorizationFailed" } } }
      : { body: { kubeconfigs: [{ value: toBase64(JSON.stringify(createKubeconfig())) }] } };
  };

  return {
    world,
    /** Whom a token stands for, as clusters ask it. */
    identify: (token: string) => {
      // Unknown tokens give undefined. Ending a session does not end the access tokens that came
      // with it.
      const user = tokens.get(token);

      return user && { name: user.person, groups: ["system:masters", "system:authenticated"] };
    },
    hosts: {
      "login.microsoftonline.com": answerSignIn,
      // Of somebody who runs a cloud of his own.
      "login.custom.test": answerSignIn,
      "management.azure.com": answerManagement,
    },
  };
};
