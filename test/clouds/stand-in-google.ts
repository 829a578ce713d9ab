/*
 * Answers for Google's sign-in, its projects and its clusters as functions by host. The token host
 * trades a code or a refresh token for an access token and notes the person in `tokens`; the two
 * cloud hosts and `identify` accept what is noted there. Refresh tokens are kept apart in
 * `world.sessions`, so a test can end a sign-in while the access tokens already given out go on
 * working.
 */
import { generateKeyPairSync, randomUUID, sign } from "node:crypto";
import type { AnswerOfHost, AskedForByHost } from "./stand-in-internet.ts";

// A stand-in for Google's sign-in and cloud. A code for tokens is the name of who signs in.

const toUrlBase64 = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url");

/** What it holds. Tests change it as they go. */
const createWorld = () => ({
  /** The names of the projects, by id. */
  projects: { "shop-1": "Shop", "lab-2": "Laboratory" } as Record<string, string>,
  clusters: { "shop-1": ["blue"], "lab-2": ["red"] } as Record<string, readonly string[]>,
  /** Of clusters that don't just run, by their names. */
  statuses: {} as Record<string, string>,
  /** The host of all clusters, and its certificate in base64. */
  clusterEndpoint: "10.0.0.1",
  certificateAuthority: btoa("some authority"),
  /** The refresh tokens that still work. */
  sessions: new Set<string>(),
  /** The projects in which the API of clusters is turned off. */
  disabledProjects: new Set<string>(),
  /** Called before each list of clusters is answered. */
  beforeListing: async () => {},
});

export type GoogleWorld = ReturnType<typeof createWorld>;

export const createStandInGoogle = () => {
  const world = createWorld();
  const keys = generateKeyPairSync("rsa", { modulusLength: 2048 });
  const tokens = new Map<string, string>();

  const createIdToken = (person: string, clientId: string) => {
    const now = Math.floor(Date.now() / 1000);
    const content = `${toUrlBase64({ alg: "RS256", kid: "key" })}.${toUrlBase64({
      iss: "https://accounts.google.com",
      aud: clientId,
      sub: person,
      email: `${person}@example.com`,
      iat: now,
      exp: now + 3600,
    })}`;

    // The signature covers the header and the content with the dot between them, exactly as sent.
    return `${content}.${sign("sha256", Buffer.from(content), keys.privateKey).toString("base64url")}`;
  };

  const answerTokens = ({ body }: AskedForByHost): AnswerOfHost => {
    const parameters = new URLSearchParams(body);
    const session = parameters.get("refresh_token");
    // A refresh token "session-anna-…" gives "anna", so names must hold no hyphen. Without one,
    // the code itself is the name.
    const person = session?.split("-")[1] ?? parameters.get("code") ?? "";
    const access_token = `token-${randomUUID()}`;

    if (session) {
      if (!world.sessions.has(session)) {
        // The access token made above is not yet in `tokens` here, so a refused refresh leaves
        // nothing behind.
        return { status: 400, body: { error: "invalid_grant", error_description: "Revoked" } };
      }

      tokens.set(access_token, person);

      // A refresh brings neither a new refresh token nor an ID token, so the client has to keep
      // the one it has.
      return { body: { access_token, expires_in: 3599, token_type: "Bearer" } };
    }

    tokens.set(access_token, person);
    const refresh_token = `session-${person}-${randomUUID()}`;
    world.sessions.add(refresh_token);

    return {
      body: {
        access_token,
        refresh_token,
        expires_in: 3599,
        token_type: "Bearer",
        id_token: createIdToken(person, parameters.get("client_id") ?? ""),
      },
    };
  };

  // The name "key" has to match the `kid` in the header of the ID tokens, by which clients pick
  // the certificate or key to check with.
  const answerKeys = (): AnswerOfHost => ({
    body: { key: keys.publicKey.export({ type: "spki", format: "pem" }) },
  });

  // Turns a request with an unknown token away with 401 before the wrapped function runs, so
  // `beforeListing` is not called for it.
  const forUsers =
    (answer: (request: AskedForByHost) => AnswerOfHost | Promise<AnswerOfHost>) =>
    (request: AskedForByHost) =>
      tokens.has(request.headers.authorization?.replace("Bearer ", "") ?? "")
        ? answer(request)
        : { status: 401, body: { error: { code: 401, message: "Unauthenticated" } } };

  const answerClusters = async ({ url }: AskedForByHost): Promise<AnswerOfHost> => {
    // "/v1/projects/shop-1/locations" has the project as its fourth part, after the empty one
    // before the first slash.
    const [, , , projectId = ""] = url.pathname.split("/");
    // Comes before `world` is read, so a test can hold the answer back or change the clusters in
    // time for it.
    await world.beforeListing();

    if (world.disabledProjects.has(projectId)) {
      return {
        status: 403,
        body: {
          error: {
            code: 403,
            status: "PERMISSION_DENIED",
            message: "Kubernetes Engine API has not been used before or it is disabled.",
            details: [
              {
                reason: "SERVICE_DISABLED",
                metadata: {
                  serviceTitle: "Kubernetes Engine API",
                  activationUrl: `https://console.developers.google.com/apis/api/container?project=${projectId}`,
                },
              },
            ],
          },
        },
      };
    }

    // A project without an entry has an empty list and is no error. A cluster with no entry in
    // `statuses` is running.
    return {
      body: {
        clusters: (world.clusters[projectId] ?? []).map((name) => ({
          name,
          location: "europe-north1",
          status: world.statuses[name] ?? "RUNNING",
          endpoint: world.clusterEndpoint,
          masterAuth: { clusterCaCertificate: world.certificateAuthority },
          selfLink: `https://container.googleapis.com/v1/projects/${projectId}/locations/europe-north1/clusters/${name}`,
        })),
      },
    };
  };

  return {
    world,
    /** Whom a token stands for, as clusters ask it. */
    identify: (token: string) => {
      // The name is the same mail address that the ID token carries, and an unknown token gives
      // undefined.
      const person = tokens.get(token);

      return person
        ? { name: `${person}@example.com`, groups: ["system:masters", "system:authenticated"] }
        : undefined;
    },
    hosts: {
      "oauth2.googleapis.com": answerTokens,
      "www.googleapis.com": answerKeys,
      "cloudresourcemanager.googleapis.com": forUsers(() => ({
        body: {
          projects: Object.entries(world.projects).map(([projectId, displayName]) => ({
            projectId,
            displayName,
            state: "ACTIVE",
          })),
        },
      })),
      "container.googleapis.com": forUsers(answerClusters),
    },
  };
};
