import { once } from "es-toolkit";
import { hostsForStreams } from "../../connection/addresses.ts";
import type { DevTools } from "../browser/devtools.ts";
import type { SessionCookie } from "./page-server.ts";

/** The browser's admission to our pages. Soon after its last window has closed, it forgets it. */
export type Admission = {
  readonly admit: () => Promise<void>;
  readonly isAdmitted: () => Promise<boolean>;
};

export const createAdmission = (
  devTools: DevTools,
  { origin, cookie }: { readonly origin: string; readonly cookie: SessionCookie },
): Admission => {
  // The cookies of earlier runs open nothing any more, and many make each request too long for our server.
  const forgetEarlierRuns = once(() => devTools.send("Storage.clearCookies"));

  return {
    admit: async () => {
      await forgetEarlierRuns();
      await Promise.all([
        devTools.send("Storage.setCookies", {
          cookies: ["", ...hostsForStreams.map((name) => `${name}.`)].map((subdomain) => ({
            ...cookie,
            // Without a domain, a cookie belongs to one host and port.
            url: origin.replace("//", `//${subdomain}`),
            sourcePort: Number(new URL(origin).port),
            path: "/",
            httpOnly: true,
            secure: true,
            sameSite: "Strict" as const,
          })),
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
  };
};
