import type { DevTools } from "../browser/devtools.ts";
import { hostName, type SessionCookie } from "./page-server.ts";

/** What the browser needs before it gets our pages. Soon after its last window has closed, it forgets it. */
export type Admission = {
  readonly admit: () => Promise<void>;
  readonly isAdmitted: () => Promise<boolean>;
};

export const createAdmission = (
  devTools: DevTools,
  origin: string,
  cookie: SessionCookie,
): Admission => ({
  admit: async () => {
    await Promise.all([
      devTools.send("Storage.setCookies", {
        cookies: [
          {
            ...cookie,
            domain: `.${hostName}`,
            path: "/",
            httpOnly: true,
            secure: true,
            sameSite: "Strict",
          },
        ],
      }),
      devTools.send("Browser.grantPermissions", {
        origin,
        permissions: ["clipboardReadWrite", "clipboardSanitizedWrite"],
      }),
    ]);
  },
  isAdmitted: async () => {
    const { cookies } = await devTools.send("Storage.getCookies");

    return cookies.some(({ value }) => value === cookie.value);
  },
});
