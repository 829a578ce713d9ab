import { tailOf } from "#extensions/development/contracts.ts";

// What npm's output says, as far as publishing is about it

/** Finds the page that npm wants the user to open: the address on the line after the one that says what for. */
export const getPageFinder = () => {
  let isAnnounced = false;

  return (line: string): string | undefined => {
    const page = isAnnounced ? line.trim().match(/^https?:\/\/\S+$/)?.[0] : undefined;
    isAnnounced = /(?:Login|Authenticate your account) at:\s*$/.test(line);

    return page;
  };
};

/**
 * The lines in which npm asks a terminal: for a code from an authenticator app, or a name where it can't sign in by
 * browser.
 */
export const npmPrompt = /Enter OTP|one-time password.*:\s*$|^Username:/i;

export const asksForOneTimePassword = (output: string): boolean =>
  /\bEOTP\b|requires a one-time password/i.test(output);

export const asksForTwoFactorAuthentication = (output: string): boolean =>
  output
    .replaceAll(/\s+/g, " ")
    .toLowerCase()
    .includes(
      "two-factor authentication or granular access token with bypass 2fa enabled is required",
    );

/** Npm marks the lines that tell why it failed. */
export const getReasonOfFailure = (output: string): string => {
  const lines = output
    .split(/\r?\n/)
    .flatMap((line) => line.match(/^npm (?:error|ERR!) (?!code |A complete log)(.*\S)/)?.[1] ?? []);

  return tailOf(lines.length > 0 ? lines.join("\n") : output) || "npm gave no reason.";
};

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text.slice(text.indexOf("{")));
  } catch {
    return undefined;
  }
};

/** The account as `npm profile get --json` tells of it. */
export const readProfile = (
  output: string,
): { readonly name: string; readonly hasTwoFactorAuthentication: boolean } | undefined => {
  const { name, tfa } = Object(parse(output));

  return typeof name === "string"
    ? { name, hasTwoFactorAuthentication: Boolean(tfa) && Object(tfa).pending !== true }
    : undefined;
};
