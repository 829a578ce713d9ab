/*
 * Builds a registry client whose network and files live in memory, with the real parser of image
 * names. A test hands over a function from request to response, and each request is noted in order
 * before that function is called. The requests, files and log belong to one client, so tests do
 * not see those of each other. The refusals and pull secrets made here are meant to be used
 * together with it.
 */
import { vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { type Log, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { substitute } from "#testing/overrides.ts";
import { parseImageNameInjectionToken } from "../contracts.ts";
import * as imageReferences from "../image-references.ts";
import { DistributionV2 } from "./distribution-v2.ts";
import { getRegistryAddress } from "./registries.ts";
import { RegistryDetector } from "./registry-detector.ts";

type Request = {
  readonly address: string;
  readonly method: string;
  readonly authorization: string | null;
  readonly accept: string;
  readonly form: Readonly<Record<string, string>>;
};

/**
 * Parses by the real injectables, so the tests also cover how names are split. Warnings are
 * dropped unless a log is given.
 */
export const getTestParser = (logWarning: Log = () => {}) => {
  const di = createContainer("main");
  substitute(di, logWarningInjectionToken, logWarning);
  di.register(
    imageReferences.parseFullImageAndTagInjectable,
    imageReferences.getImageMatchDigestTagInjectable,
    imageReferences.parseImageNameInjectable,
  );

  return di.inject(parseImageNameInjectionToken);
};

/** A client on a network of which the test answers every request. Nothing is the answer of a missing page. */
export const createTestClient = (answer: (request: Request) => Response | undefined) => {
  // Errors, warnings and the parser's own warnings share this log, so one check can search all of
  // them for a leaked password.
  const log = vi.fn();
  const requests: Request[] = [];
  const files = new Map<string, string>();
  const parseImageName = getTestParser(log);

  const fetch = async (address: string, { method = "GET", headers, body }: RequestInit = {}) => {
    // Headers can be given in several forms and in either case, which this evens out.
    const given = new Headers(headers);
    // A body is taken to be URLSearchParams, as in a token request by POST. Without a body the
    // form is an empty object.
    const request = {
      address,
      method,
      authorization: given.get("authorization"),
      accept: given.get("accept") ?? "",
      form: Object.fromEntries((body as URLSearchParams | undefined) ?? []),
    };
    requests.push(request);

    return answer(request) ?? new Response("", { status: 404, headers: registryHeaders });
  };

  const client = new DistributionV2({
    getRegistryHostUrlFromImageFor: () => (reference) =>
      getRegistryAddress(parseImageName(reference)),
    fetch,
    // Requests through a cluster end up in the same list as direct ones.
    fetchFromCluster: () => fetch,
    isPrivateHost: async (host) => /^(?:localhost|127\.|10\.)/.test(host),
    // The token is given for whatever address is asked about, so it is up to the client to whom it
    // is shown.
    getEcrToken: async () => "token-of-ecr",
    registryDetector: new RegistryDetector({ fetch, briscaHost: "" }),
    parseImageName,
    logError: log,
    logWarning: log,
    // A path not yet written gives an error as from a disk, so the first lookup of a digest is a
    // miss.
    readFileAtomically: async (path) =>
      files.has(path)
        ? result.ok(files.get(path) ?? "")
        : result.error(
            Object.assign(new Error("ENOENT"), {
              code: "ENOENT",
              path,
              syscall: "open",
              errno: -2,
            }),
          ),
    writeFileAtomically: async (path, content) => {
      files.set(path, content);

      return result.ok();
    },
    directoryForManifest: "/manifests",
    directoryForManifestList: "/lists",
    directoryForImageHistory: "/histories",
  });

  return { client, requests, files, log };
};

/**
 * Holds the same value that DistributionV2 hands to its base class, so an answer with it looks
 * like that of a registry.
 */
export const registryHeaders = { "docker-distribution-api-version": "registry/2.0" };

/** The registry does not let anybody in like that. */
export const refuse = (challenge: string) =>
  new Response("", { status: 401, headers: { ...registryHeaders, "www-authenticate": challenge } });

/**
 * The password is "p:ss", with a colon of its own, so a login that is split at the wrong place
 * shows up in the tests.
 */
export const getPullSecret = (registry: string) => ({
  secretName: "some-secret",
  encodedCredentials: btoa(JSON.stringify({ auths: { [registry]: { auth: btoa("me:p:ss") } } })),
});
