/*
 * Hands account data to two other parts of the program: the user id to the updater's requests, and
 * a few claims to exported logs. Both take it from the injected account values and don't touch the
 * token store.
 */
import { pick } from "es-toolkit";
import {
  ostrelIdDecodedTokenInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { autoUpdaterRequestHeadersToken } from "#core/desktop-operations/contracts.ts";
import { logExportContributorInjectionToken } from "#shell/log-export/contracts.ts";

export const updateRequestHeadersInjectable = getInjectable({
  id: "auto-updater-ostrelid-request-headers",
  injectionToken: autoUpdaterRequestHeadersToken,
  instantiate: (di) => ({ "ostrel-id": di.inject(ostrelIdUserIdInjectionToken) }),
});

/**
 * Only these claims leave with the logs; others, such as sub, are dropped.
 */
const toldClaims = ["created_at", "email", "exp", "preferred_username", "name"];

/** Adds the signed-in user to exported logs, so that support knows whom they help. */
export const userInfoLogExportContributorInjectable = getInjectable({
  id: "user-info-log-export-contributor",
  injectionToken: logExportContributorInjectionToken,
  instantiate: (di) => ({
    id: "user-info",
    getContent: async () => {
      // Read at the time of the export, so the file tells who is signed in then. With no claims
      // the content is undefined, and no file is offered.
      const claims = di.inject(ostrelIdDecodedTokenInjectionToken).get();

      return (
        claims && {
          filename: "user.json",
          content: JSON.stringify(pick(claims, toldClaims), undefined, 2),
        }
      );
    },
  }),
});
