/*
 * Decodes the Docker configuration in a pull secret and picks the entry whose key fits the image
 * best. The login comes from the plain fields of that entry or from its joined one. Half a login
 * counts as none: it gives a warning and undefined, and the caller goes on without.
 */
import { sortBy } from "es-toolkit";
import type { Log } from "#core/logging/contracts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasTypedProperty, isString } from "#core/utilities/values/guards.ts";
import { isKeyOfRegistry, type ParsedImageName } from "../contracts.ts";

export type Login = { readonly username: string; readonly password: string };

type Dependencies = {
  readonly parseImageName: (reference: string) => ParsedImageName;
  readonly logError: Log;
  readonly logWarning: Log;
};

/**
 * A field that is missing or no text becomes empty, so odd entries end in the warning and do not
 * throw.
 */
const readText = (entry: object, field: string): string =>
  hasTypedProperty(entry, field, isString) ? (entry[field] ?? "") : "";

const readLogin = (entry: object): Login => {
  const username = readText(entry, "username");
  const password = readText(entry, "password");
  const auth = readText(entry, "auth");

  // The joined field is used unless both plain ones are filled, so a user name alone does not hide
  // a complete login beside it.
  if ((username && password) || !auth) {
    return { username, password };
  }

  // Only the first colon parts name and password: "me:p:ss" gives "me" and "p:ss".
  const [name = "", ...rest] = base64.decode(auth).split(":");

  return { username: name, password: rest.join(":") };
};

/** Finds in the Docker configuration of a pull secret the login for the registry of an image. */
export const parsePullSecret = (
  imageReference: string,
  encodedCredentials: string,
  { parseImageName, logError, logWarning }: Dependencies,
): Login | undefined => {
  const parsed = parseImageName(imageReference);
  let login: Login | undefined;

  // Without a registry in the parsed name no key can be matched, so the secret is not even
  // decoded.
  if (parsed.registry) {
    try {
      const { auths } = JSON.parse(base64.decode(encodedCredentials));
      // The longer of two paths comes first, as Kubernetes has it.
      const entry = sortBy(
        Object.entries(auths ?? {}).filter(([key]) => isKeyOfRegistry(key, parsed)),
        [([key]) => key.replace(/^https?:\/\//, "")],
      ).at(-1)?.[1];
      login = isObject(entry) ? readLogin(entry) : undefined;
    } catch {
      // The error may quote the secret.
      logError("[OSTREL-SECURITY] Could not parse secret");
    }
  }

  if (!login?.username || !login.password) {
    logWarning(
      `[OSTREL-SECURITY] Could not resolve username and password from secret for image ${imageReference}. Continuing without.`,
    );

    return undefined;
  }

  return login;
};
