/*
 * Drives the registry client over a network that each test answers by itself, and judges it mostly
 * by the requests it sent: who saw a password, which login was shown, who was asked for a token.
 * Where the answers refuse every login, the client's rejection is swallowed, as only the requests
 * matter. One test checks instead which registries are in reach of this machine. The last ones
 * follow whole lookups, with their cached files, remembered hosts and fallbacks.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type ClusterRecord,
  clusterRecordInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import { getClusterApiUrlInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { parseImageNameInjectionToken } from "../contracts.ts";
import {
  createTestClient,
  getPullSecret,
  getTestParser,
  refuse,
  registryHeaders,
} from "./registries.fixture.ts";
import { expectRegistryInReachInjectable } from "./registries.ts";

const digest = `sha256:${"a".repeat(64)}`;
const indexType = "application/vnd.oci.image.index.v1+json";
const manifestType = "application/vnd.oci.image.manifest.v1+json";

/**
 * Each answer made here names the same digest in its header, so a tag that is found resolves to it
 * whatever the body holds.
 */
const answerJson = (type: string, value: object) =>
  new Response(JSON.stringify(value), {
    headers: { ...registryHeaders, "content-type": type, "docker-content-digest": digest },
  });

const account = "123456789012.dkr.ecr.eu-west-1.amazonaws.com";

// A realm by http gets nothing in the rows of reg.corp, but it gets the password where registry
// and realm are both on localhost. The key "reg.corp" fits neither "reg.corp:5000" nor
// "evil-reg.corp", while case, scheme and "/v1/" in a key do not matter. Under Basic the realm
// plays no part, and the password goes to the refused address itself.
it.each([
  // Of a registry, its challenge and the key of the pull secret: who is told the password.
  ["reg.corp", 'Bearer realm="https://auth.corp/t"', "reg.corp", ["https://auth.corp/t"]],
  [
    "reg.corp",
    'Bearer realm="https://auth.corp/t"',
    "https://REG.corp/v1/",
    ["https://auth.corp/t"],
  ],
  ["reg.corp", 'Bearer realm="http://auth.corp/t"', "reg.corp", []],
  ["reg.corp", 'Bearer realm="http://reg.corp/t"', "reg.corp", []],
  ["reg.corp:5000", 'Bearer realm="https://auth.corp/t"', "reg.corp", []],
  ["reg.corp", 'Bearer realm="https://auth.corp/t"', "other-reg.corp", []],
  ["evil-reg.corp", 'Bearer realm="https://auth.corp/t"', "reg.corp", []],
  [
    "localhost:5000",
    'Bearer realm="http://localhost:5001/t"',
    "localhost:5000",
    ["http://localhost:5001/t"],
  ],
  ["localhost:5000", 'Bearer realm="http://auth.corp/t"', "localhost:5000", []],
  [
    "reg.corp",
    'Basic realm="https://auth.corp/t"',
    "reg.corp",
    ["https://reg.corp/v2/app/manifests/1"],
  ],
])(
  "tells a password only to whom it is for: %s, %s, %s",
  async (registry, challenge, key, told) => {
    // Requests to the registry are refused each time and the token servers answer 404, so no login
    // succeeds and the client shows everyone it is willing to tell.
    const { client, requests, log } = createTestClient(({ address, method }) =>
      method === "GET" && address.includes("/v2/") ? refuse(challenge) : undefined,
    );

    await client
      .getDigestByTag({
        imageReference: `${registry}/app:1`,
        clusterId: "some-cluster",
        pullCredentials: getPullSecret(key),
      })
      .catch(() => {});

    // A password can travel as a form field of a POST or in a Basic header, and either counts as
    // told.
    const knowing = requests.filter(
      ({ form, authorization }) =>
        form.password === "p:ss" || authorization === `Basic ${btoa("me:p:ss")}`,
    );
    // Queries are cut off and repeats dropped, so a POST and a GET to one token server count once.
    expect([...new Set(knowing.map(({ address }) => address.split("?")[0]))]).toEqual(told);
    // The word "auths" would turn up if the decoded configuration were logged, even if the
    // password in it were still encoded.
    expect(JSON.stringify(log.mock.calls)).not.toMatch(/p:ss|auths/);
  },
);

it.each([
  // Of the keys of a pull secret: whose login is used for the image "reg.corp/team/app".
  [["reg.corp", "reg.corp/team", "reg.corp/other"], "reg.corp/team"],
  [["https://reg.corp/v2/team/", "reg.corp"], "https://reg.corp/v2/team/"],
  [["*.corp", "*.reg.corp"], "*.corp"],
  [["r*g.corp", "reg.corp:5000"], "r*g.corp"],
  [["*", "corp"], undefined],
])("uses the login whose path fits best: %s", async (keys, expected) => {
  const { client, requests } = createTestClient(({ address }) =>
    address.includes("/v2/") ? refuse('Basic realm="x"') : undefined,
  );
  // Each key is the text of its own login, so the header shows which entry was picked. A key with
  // "https:" is split at that colon into name and password, and joining them again gives the same
  // text.
  const auths = Object.fromEntries(keys.map((key) => [key, { auth: btoa(`${key}:p`) }]));

  await client
    .getDigestByTag({
      imageReference: "reg.corp/team/app:1",
      clusterId: "some-cluster",
      pullCredentials: { secretName: "s", encodedCredentials: btoa(JSON.stringify({ auths })) },
    })
    .catch(() => {});

  // Requests without a login drop out here, so this is the first login shown, or undefined if
  // there was none.
  const [shown] = requests.flatMap(({ authorization }) => authorization ?? []);
  expect(shown).toBe(expected && `Basic ${btoa(`${expected}:p`)}`);
});

it.each([
  // Of a registry and its token server, with what that leads to: who is asked for a token.
  ["reg.corp", "https://auth.corp/t", "", ["https://auth.corp/t"]],
  ["reg.corp", "https://10.0.0.1/t", "", []],
  ["reg.corp", "http://auth.corp/t", "", []],
  ["10.0.0.2", "https://10.0.0.1/t", "", ["https://10.0.0.1/t"]],
  ["reg.corp", "https://auth.corp/t", "https://10.0.0.1/admin", ["https://auth.corp/t"]],
  [
    "reg.corp",
    "https://auth.corp/t",
    "https://other.corp/t",
    ["https://auth.corp/t", "https://other.corp/t"],
  ],
])(
  "asks nobody in the user's network for the tokens of a stranger's registry: %s, %s, %s",
  async (registry, realm, location, asked) => {
    const { client, requests } = createTestClient(({ address }) => {
      if (address.includes("/v2/")) {
        return refuse(`Bearer realm="${realm}"`);
      }

      // This fetch hands a redirect back as it is, so the second address is asked only if the
      // client itself decides to follow.
      return location && address.startsWith(realm)
        ? new Response("", { status: 307, headers: { location } })
        : undefined;
    });

    await client
      .getDigestByTag({ imageReference: `${registry}/app:1`, clusterId: "some-cluster" })
      .catch(() => {});

    const addresses = requests.map(({ address }) => address.split("?")[0] ?? "");
    // With the registry's own addresses left out, what remains are the token servers and the
    // places they lead to.
    expect([...new Set(addresses)].filter((address) => !address.includes("/v2/"))).toEqual(asked);
  },
);

it.each([
  ["https://10.0.0.1:6443", undefined, "127.0.0.1:5000/app:1", false],
  ["https://10.0.0.1:6443", undefined, "localhost:5000/app:1", false],
  ["https://127.0.0.1:6443", undefined, "127.0.0.1:5000/app:1", true],
  ["https://127.0.0.1:6443", "some-space", "127.0.0.1:5000/app:1", false],
  ["https://10.0.0.1:6443", undefined, "reg.corp/app:1", true],
])(
  "with the API server at %s of %s, asks for %s: %s",
  async (apiUrl, origin, reference, isInReach) => {
    const di = createContainer("main");
    di.register(expectRegistryInReachInjectable);
    substitute(di, parseImageNameInjectionToken, getTestParser());
    substitute(
      di,
      getClusterApiUrlInjectionToken,
      Promise.resolve(async () => result.ok(apiUrl)),
    );
    // The record holds nothing but the origin, the one field that the rows vary.
    substitute(
      di,
      clusterRecordInjectionToken,
      computed(() => ({ origin }) as ClusterRecord),
    );
    const expectInReach = di.inject(expectRegistryInReachInjectable);

    const outcome = expectInReach([reference, "some-cluster", undefined, undefined]);

    // Resolving becomes true and rejecting false, so both kinds of rows share one check and the
    // text of the error does not matter.
    await expect(
      outcome.then(
        () => true,
        () => false,
      ),
    ).resolves.toBe(isInReach);
  },
);

// The account's host has to be the whole name: in front of ".example", or with more on both sides,
// it gets no token, and neither does another name under amazonaws.com. No pull secret is given, so
// a login could come only from AWS.
it.each([
  [account, "Basic token-of-ecr"],
  [`evil.${account}.example`, null],
  [`${account}.example`, null],
  ["evil.amazonaws.com", null],
])("shows the token of the user's AWS account to %s: %s", async (registry, authorization) => {
  const { client, requests } = createTestClient(({ address }) =>
    address.includes("/v2/") ? refuse(`Basic realm="https://${registry}/"`) : undefined,
  );

  await client
    .getDigestByTag({ imageReference: `${registry}/app:1`, clusterId: "some-cluster" })
    .catch(() => {});

  // The last request is looked at, as the first may go out before the registry has asked for a
  // login.
  expect(requests.at(-1)?.authorization).toBe(authorization);
});

// A bare name gets "library/" and the host of Docker Hub, and "team/app" only the host. In
// "reg:5000/p/q/app" the first part has a port, so it is the registry and the rest is the path.
it.each([
  ["busybox", "https://registry-1.docker.io/v2/library/busybox"],
  ["team/app", "https://registry-1.docker.io/v2/team/app"],
  ["reg:5000/p/q/app", "https://reg:5000/v2/p/q/app"],
])("finds the platforms of %s, and keeps them", async (imageReference, path) => {
  const linux = { digest, platform: { os: "linux", architecture: "arm64" } };
  // Has the form in which build tools attach their notes, and must be missing from the result.
  const note = { digest, platform: { os: "unknown", architecture: "unknown" } };
  // A body can be read only once, so this one is kept unread and each token request gets a clone.
  const token = answerJson("application/json", { access_token: "some-token" });

  const { client, requests, files } = createTestClient(({ address, authorization }) => {
    if (address.startsWith("https://auth.corp")) {
      return token.clone();
    }

    // The challenge carries a scope for "x", which the client has to replace by one for the image
    // that is asked for.
    if (authorization !== "Bearer some-token") {
      return refuse('Bearer realm="https://auth.corp/t",service="reg",scope="repository:x:pull"');
    }

    return address.startsWith(`${path}/manifests/`)
      ? answerJson(indexType, { schemaVersion: 2, manifests: [linux, note] })
      : undefined;
  });
  const ask = () => client.getManifestList({ imageReference, clusterId: "some-cluster" });

  expect((await ask())?.manifests).toEqual([linux]);
  const scopes = requests.map(({ address }) => new URL(address).searchParams.get("scope"));
  // The expected path is what follows "/v2/": for busybox that is "library/busybox", and so
  // "repository:library/busybox:pull".
  expect(new Set(scopes.filter(Boolean))).toEqual(
    new Set([`repository:${path.replace(/.*\/v2\//, "")}:pull`]),
  );
  // One file in the folder for lists, and none in the other folders: resolving the tag stores
  // nothing by itself.
  expect([...files.keys()]).toEqual([expect.stringMatching(/^\/lists\/[0-9a-f]{64}$/)]);

  // The first lookup was stored under the digest and not under the tag, so asking by digest finds
  // the same file. The cluster differs here, as it is no part of the file's name.
  await client.getManifestList({ imageReference: `${imageReference}@${digest}`, clusterId: "c" });
  expect(files.size).toBe(1);
});

it("makes a list of an image of one platform, also where the registry has no lists", async () => {
  const { client } = createTestClient(({ address, accept }) => {
    if (address.endsWith("/v2/")) {
      return new Response("", { headers: registryHeaders });
    }

    // A request that accepts only lists gets a 404. The client then asks for a plain manifest and
    // wraps it into a list of one.
    return accept.includes(manifestType)
      ? answerJson(manifestType, { schemaVersion: 2, config: { digest } })
      : undefined;
  });

  // The reference has a digest already, so no tag is resolved, and the digest of the single entry
  // is taken from it.
  expect(
    await client.getManifestList({ imageReference: `reg.corp/app@${digest}`, clusterId: "c" }),
  ).toMatchObject({ manifests: [{ digest, platform: {} }] });
});

// A path that climbs, a digest with slashes and an empty name all have to end before a request is
// sent, with undefined and not with an error.
it.each(["reg.corp/../app:1", "reg.corp/app@sha256:../../other", ""])(
  "asks nobody for %j",
  async (imageReference) => {
    const { client, requests } = createTestClient(() => undefined);

    expect(await client.getManifestList({ imageReference, clusterId: "c" })).toBe(undefined);
    expect(requests).toEqual([]);
  },
);

it("asks a registry again that was busy, and never again what is none", async () => {
  // The answers are used up in turn. A 503 may pass, so the host is asked again, while a page
  // without the registry's header settles that it is no registry.
  const answers = [new Response("", { status: 503 }), new Response("<html>")];
  const { client, requests } = createTestClient(() => answers.shift());
  const ask = () => client.getDigestByTag({ imageReference: "reg.corp/app", clusterId: "c" });

  await expect(ask()).rejects.toThrow("The registry answered with status 503");
  await expect(ask()).rejects.toThrow("Host is not a valid registry for v2");
  await expect(ask()).rejects.toThrow("Host is not a valid registry");
  // The third call was rejected without a request, so the verdict on the host is remembered. The
  // 503 was not, or the second call would have sent none.
  expect(requests).toHaveLength(2);
});

// The token server refuses POST with 405, so the client has to turn to GET and show the login in a
// header there. Without the login it would be given "public", which the registry refuses like no
// token at all.
it("logs in by GET where a token server knows no POST", async () => {
  const { client, requests } = createTestClient(({ address, method, authorization }) => {
    if (address.startsWith("https://auth.corp")) {
      return method === "POST"
        ? new Response("", { status: 405 })
        : answerJson("application/json", { token: authorization ? "private" : "public" });
    }

    return authorization === "Bearer private"
      ? answerJson(manifestType, { schemaVersion: 2 })
      : refuse('Bearer realm="https://auth.corp/t"');
  });

  const found = await client.getDigestByTag({
    imageReference: "reg.corp/app",
    clusterId: "c",
    pullCredentials: getPullSecret("reg.corp"),
  });

  expect(found).toBe(digest);
  // The digest alone would also be found by a client that uses only GET, so this checks that POST
  // was tried as well.
  expect(requests.map(({ method }) => method)).toContain("POST");
});
