/*
 * Turns whatever was thrown during work with Google into a category and a sentence for the user.
 * The error and its causes are read level by level, and the findings are merged so that the
 * outermost one wins for each field. A fixed order of checks then picks the category, and the
 * category decides the message. Nothing is remembered between calls.
 */
import { z } from "zod";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isString } from "#core/utilities/values/guards.ts";

// Why something that was asked of Google has failed, in words for the user. Its libraries and APIs tell it in many ways.

export const gkeErrorCategories = [
  "cancelled",
  "timeout",
  "state-mismatch",
  "consent-denied",
  "incomplete-token",
  "missing-email",
  "loopback-server",
  "network",
  "invalid-grant",
  "token-exchange",
  "api-disabled",
  "permission-denied",
  "api-error",
  "unknown",
] as const;

export type GkeErrorCategory = (typeof gkeErrorCategories)[number];

export type GkeErrorExplanation = {
  readonly category: GkeErrorCategory;
  readonly message: string;
  /** Where the user can turn on what was missing. */
  readonly activationUrl?: string | undefined;
};

/**
 * Has to be kept in step with GkeErrorExplanation by hand. Just the categories come from a shared
 * list.
 */
export const gkeProjectListingFailureSchema = z.object({
  category: z.enum(gkeErrorCategories),
  message: z.string(),
  activationUrl: z.string().optional(),
});

/**
 * The texts from here to the missing e-mail are searched for inside error messages. An error has
 * to contain its text word for word, or it loses its category.
 */
export const gkeOauthCancelledMessage = "Google sign-in cancelled";
export const gkeOauthTimedOutMessage = "GKE OAuth flow timed out after 5 minutes";
export const gkeOauthStateMismatchMessage = "GKE OAuth state mismatch - possible CSRF attack";
/**
 * A prefix, so details may follow it in the message without hiding the category.
 */
export const gkeOauthConsentDeniedMessagePrefix = "Google OAuth consent denied";
export const gkeOauthIncompleteTokenMessage = "Incomplete token response from Google OAuth";
export const gkeOauthMissingEmailMessage = "Missing email in Google OAuth ID token";

/** The advice for a sign-in that has died. */
export const gkeSignInAgainPrompt = "Sign in to Google again";

/**
 * The first entry whose text occurs anywhere in a message decides.
 */
const markers: readonly (readonly [message: string, category: GkeErrorCategory])[] = [
  [gkeOauthCancelledMessage, "cancelled"],
  [gkeOauthTimedOutMessage, "timeout"],
  [gkeOauthStateMismatchMessage, "state-mismatch"],
  [gkeOauthConsentDeniedMessagePrefix, "consent-denied"],
  [gkeOauthIncompleteTokenMessage, "incomplete-token"],
  [gkeOauthMissingEmailMessage, "missing-email"],
];

const networkCodes = [
  "ENOTFOUND",
  "EAI_AGAIN",
  "ECONNREFUSED",
  "ECONNRESET",
  "ETIMEDOUT",
  "EHOSTUNREACH",
  "ENETUNREACH",
  "EPIPE",
  "UND_ERR_CONNECT_TIMEOUT",
  "UND_ERR_SOCKET",
  "UND_ERR_HEADERS_TIMEOUT",
];
/**
 * These concern opening a local port, as in "listen EADDRINUSE :::80", so they must not be
 * reported as Google being out of reach.
 */
const loopbackCodes = ["EADDRINUSE", "EADDRNOTAVAIL", "EACCES"];

type Fields = Readonly<Record<string, unknown>>;

const asFields = (value: unknown): Fields | undefined =>
  isObject(value) ? (value as Fields) : undefined;
/**
 * Anything but an array counts as an empty list, and an item that is no object becomes {}, so
 * callers can read fields without checks.
 */
const asList = (value: unknown): readonly Fields[] =>
  Array.isArray(value) ? value.map((item) => asFields(item) ?? {}) : [];
const asText = (value: unknown) => (isString(value) ? value : undefined);
const asNumber = (value: unknown) => (typeof value === "number" ? value : undefined);

/**
 * Counts the error itself: an error and four causes are read, and a fifth cause is ignored.
 */
const maximumOfLevels = 5;

/** An error, what has caused it, and so on. */
const getChain = (error: unknown): readonly unknown[] => {
  const chain: unknown[] = [];
  let current = error;

  // The limit also ends a chain in which an error is, directly or not, its own cause.
  while (current !== undefined && current !== null && chain.length < maximumOfLevels) {
    chain.push(current);
    current = asFields(current)?.cause;
  }

  return chain;
};

const dataOf = (fields: Fields) => asFields(asFields(fields.response)?.data);

/** Whether the user's sign-in has expired, or was revoked. */
export const isGkeSignInRequiredError = (error: unknown): boolean =>
  getChain(error).some((level) => {
    const fields = asFields(level);
    // A level can be a bare string, since any value can be thrown or given as a cause.
    const text = asText(level) ?? asText(fields?.message) ?? "";

    return (
      text.includes("invalid_grant") ||
      fields?.error === "invalid_grant" ||
      (fields && dataOf(fields)?.error === "invalid_grant") === true
    );
  });

/** What an API of Google tells. */
type ApiFailure = {
  readonly httpStatus?: number | undefined;
  readonly status?: string | undefined;
  readonly message?: string | undefined;
  /**
   * Empty when nothing but a status or an RPC code is known.
   */
  readonly reasons: readonly string[];
  readonly serviceTitle?: string | undefined;
  readonly activationUrl?: string | undefined;
};

/** All that the errors of a chain tell. The first that tells something is right. */
type Reading = {
  readonly ostrelMarker?: GkeErrorCategory | undefined;
  readonly code?: string | undefined;
  /**
   * Set when the `error` of a body is a string. API failures carry an object there, which goes
   * into `api` instead.
   */
  readonly oauthError?: string | undefined;
  readonly api?: ApiFailure | undefined;
};

const knownCode = (text = "") =>
  [...networkCodes, ...loopbackCodes].find((code) => new RegExp(`\\b${code}\\b`).test(text));

const readText = (text = ""): Reading => ({
  ostrelMarker: markers.find(([message]) => text.includes(message))?.[1],
  code: knownCode(text),
});

const readApiBody = (error: Fields): ApiFailure => {
  const details = asList(error.details);
  const metadata = details.map((detail) => asFields(detail.metadata) ?? {});
  // Takes the first detail that has the name as text, so the title and the address may come from
  // different details.
  const findText = (name: string) =>
    metadata.map((each) => asText(each[name])).find((text) => text !== undefined);

  // Reasons are collected from both `details` and `errors`. An item without a textual reason adds
  // an empty list, which flatMap drops.
  return {
    httpStatus: asNumber(error.code),
    status: asText(error.status),
    message: asText(error.message),
    reasons: [...details, ...asList(error.errors)].flatMap(({ reason }) => asText(reason) ?? []),
    serviceTitle: findText("serviceTitle"),
    activationUrl: findText("activationUrl"),
  };
};

const permissionDeniedCode = 7;
const lastCodeOfRpc = 16;

/**
 * Just code 7 gets a name, because categorize tells no other RPC status apart. The rest end as
 * "api-error".
 */
const toStatus = (code: number) =>
  code === permissionDeniedCode ? { status: "PERMISSION_DENIED" } : {};

/** An error of the libraries that speak RPC. */
const readGoogleError = (error: Fields, code: number, reason: string): ApiFailure => {
  const { serviceTitle, activationUrl } = asFields(error.errorInfoMetadata) ?? {};

  return {
    ...toStatus(code),
    message: asText(error.message),
    reasons: [reason],
    serviceTitle: asText(serviceTitle),
    activationUrl: asText(activationUrl),
  };
};

/**
 * Goes from the richest source to the poorest: a JSON body, an RPC error with a reason, an HTTP
 * status, a bare RPC code. An earlier match hides the later ones, so a bare code must stay last.
 */
const readApiFailure = (error: Fields, body: Fields | undefined): ApiFailure | undefined => {
  const bodyError = asFields(body?.error);
  const code = asNumber(error.code);
  const reason = asText(error.reason);
  const status = asNumber(error.status);

  if (bodyError) {
    return readApiBody(bodyError);
  }

  if (code !== undefined && reason !== undefined) {
    return readGoogleError(error, code, reason);
  }

  if (status !== undefined && status >= 400) {
    return { httpStatus: status, reasons: [] };
  }

  // The range keeps other numbers from passing as RPC codes. Code 14 gives a failure without a
  // status, code 403 gives nothing here.
  return code !== undefined && code >= 1 && code <= lastCodeOfRpc
    ? { ...toStatus(code), reasons: [] }
    : undefined;
};

/** What a server has answered with its error, or a library has put into the message. */
const errorBodyOf = (error: Fields): Fields | undefined => {
  const message = asText(error.message);
  // Parsing is tried just for messages that look like a JSON object. Text that fails to parse
  // counts as no body.
  const parsed = message?.trimStart().startsWith("{")
    ? asFields(unwrapResultOrUndefined(json.parse(message)))
    : undefined;

  // The response comes before the message, and the error's own fields come last. A candidate
  // without an `error` field is passed over.
  return [dataOf(error), parsed, error].find((each) => each?.error !== undefined);
};

const readOne = (level: unknown): Reading => {
  const error = asFields(level);

  if (!error) {
    return readText(asText(level));
  }

  const message = asText(error.message);
  const body = errorBodyOf(error);
  const { ostrelMarker, code } = readText(message);

  // A code in the message goes before the `code` property. That property may also be a number,
  // which asText turns into undefined here and readApiFailure reads instead.
  return {
    ostrelMarker,
    code: code ?? knownCode(asText(error.code)),
    oauthError: asText(body?.error),
    api: readApiFailure(error, body),
  };
};

/**
 * Each field is settled on its own, so a reading can join a marker from the outer error with a
 * network code from its cause.
 */
const read = (error: unknown): Reading =>
  getChain(error)
    .map(readOne)
    .reduce(
      (first, next) => ({
        ostrelMarker: first.ostrelMarker ?? next.ostrelMarker,
        code: first.code ?? next.code,
        oauthError: first.oauthError ?? next.oauthError,
        api: first.api ?? next.api,
      }),
      {},
    );

/**
 * The order matters. "invalid_grant" is also an OAuth error and would otherwise end as
 * "token-exchange". A code goes before a marker, so a timeout message with the code ETIMEDOUT
 * becomes "network".
 */
const categorize = (error: unknown, { ostrelMarker, code, oauthError, api }: Reading) => {
  if (isGkeSignInRequiredError(error)) {
    return "invalid-grant";
  }

  if (oauthError !== undefined) {
    return "token-exchange";
  }

  if (api) {
    // Has to precede the check for 403, because a disabled API is also answered with 403 and
    // PERMISSION_DENIED.
    if (
      api.reasons.some((reason) => ["SERVICE_DISABLED", "accessNotConfigured"].includes(reason))
    ) {
      return "api-disabled";
    }

    return api.status === "PERMISSION_DENIED" || api.httpStatus === 403
      ? "permission-denied"
      : "api-error";
  }

  if (code) {
    return loopbackCodes.includes(code) ? "loopback-server" : "network";
  }

  return ostrelMarker ?? "unknown";
};

/** Whether an address is one of Google's own, where the user can be sent. */
export const isGoogleConsoleUrl = (text: string): boolean => {
  // URL.parse returns null for text that is no address, where the constructor would throw.
  const url = URL.parse(text);

  // The host has to be google.com or end in .google.com, so console.developers.google.com passes
  // and google.com.evil.example does not.
  return url?.protocol === "https:" && /(?:^|\.)google\.com$/.test(url.hostname);
};

export const explainGkeError = (error: unknown): GkeErrorExplanation => {
  const reading = read(error);
  const { api, code } = reading;
  const category = categorize(error, reading);

  switch (category) {
    case "api-disabled": {
      const message = `${api?.serviceTitle ?? "A Google Cloud API"} is not enabled for this project`;

      // The address comes out of the error. One that fails the check is dropped, while the message
      // stays.
      return api?.activationUrl && isGoogleConsoleUrl(api.activationUrl)
        ? { category, message, activationUrl: api.activationUrl }
        : { category, message };
    }
    case "invalid-grant":
      return { category, message: gkeSignInAgainPrompt };
    case "network":
      // `code` is set here, since categorize returns "network" just after finding one.
      return { category, message: `Could not reach Google (${code})` };
    case "permission-denied":
    case "api-error":
      // The API's own sentence is preferred, because the outer error may hold raw JSON or a bare
      // status.
      return { category, message: api?.message ?? formatUnknownError(error) };
    default:
      return { category, message: formatUnknownError(error) };
  }
};

export const categorizeGkeError = (error: unknown): GkeErrorCategory =>
  explainGkeError(error).category;

export const describeGkeError = (error: unknown): string => explainGkeError(error).message;
