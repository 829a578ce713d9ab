/*
 * Explains a failed scan by looking for known fragments in the text of its error. The checks run
 * in order and the first match wins, so a text with "dial tcp" is a network issue whatever else it
 * says.
 */
import type { ReactNode } from "react";
import type { Log } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { Button } from "#ui/elements/elements.ts";

type Dependencies = {
  readonly openLinkInBrowser: (address: string) => Promise<unknown>;
  readonly logError: Log;
};

const environmentGuide =
  "https://docs.aws.amazon.com/cli/latest/userguide/cli-configure-envvars.html";

/** How the clients of AWS say that they know no valid login, or one that may not do this. */
const awsFailures = [
  ["UnrecognizedClientException", "AWS ECR authentication error"],
  ["AccessDeniedException", "AWS ECR authorization error"],
] as const;

const getNetworkIssue = (text: string) => {
  const [, address] = /\b(?:Get|Post|Put|Patch|Delete) "(https?:\/\/[^"]+)"/.exec(text) ?? [];

  return `Network connection issue${address ? ` (${new URL(address).host})` : ""}`;
};

/** Why a scan has failed, in the user's words. Nothing when that is not known. */
export const getHumanReadableErrorMessage = (
  error: unknown,
  { openLinkInBrowser, logError }: Dependencies,
): ReactNode => {
  const text = formatUnknownError(error);

  try {
    if (text.includes("dial tcp")) {
      return getNetworkIssue(text);
    }

    // The empty array stands in when no sign is found, so that `awsIssue` is undefined.
    const [, awsIssue] = awsFailures.find(([sign]) => text.includes(sign)) ?? [];

    if (awsIssue) {
      return (
        <>
          {awsIssue},{" "}
          <Button $color="link" $onClick={() => openLinkInBrowser(environmentGuide)}>
            please set correct AWS CLI environmental variables.
          </Button>
        </>
      );
    }

    if (text.includes("The first run cannot skip downloading DB")) {
      return "Vulnerability database unavailable, try importing it";
    }

    return text.includes('"docker-credential-desktop": executable file not found')
      ? "docker-credential-desktop was referenced but not found, maybe Docker was only partially uninstalled?"
      : undefined;
  } catch (failure) {
    // A failure while explaining is logged and then treated like an unknown cause, so callers can
    // still fall back to their own words.
    logError(`[OSTREL-SECURITY] Could not determine the cause of error ${text}`, failure);

    return undefined;
  }
};
