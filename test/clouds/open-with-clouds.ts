import { existsSync } from "node:fs";
import { mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { openApplication } from "../open-application.ts";
import { startStandInInternet } from "./stand-in-internet.ts";

/** Makes a browser the user's own that only writes down what it is to open. */
const installBrowser = async (home: string, opened: string) => {
  // The script writes to a second file and then renames it, so whoever waits for the file never
  // reads half an address.
  const program = join(home, "browser");
  await writeFile(
    program,
    `#!/bin/sh\necho "$1" > "${opened}.new" && mv "${opened}.new" "${opened}"\n`,
    {
      mode: 0o755,
    },
  );
  await mkdir(join(home, ".config"));
  await writeFile(
    join(home, ".config/mimeapps.list"),
    "[Default Applications]\nx-scheme-handler/https=test-browser.desktop\n",
  );
  await mkdir(join(home, ".local/share/applications"), { recursive: true });
  await writeFile(
    join(home, ".local/share/applications/test-browser.desktop"),
    `[Desktop Entry]\nType=Application\nName=Browser\nExec=${program} %u\nMimeType=x-scheme-handler/https;\n`,
  );
};

/** The application of a user who reaches these hosts behind his proxy. What it opens in his browser is written down. */
export const openWithClouds = async (
  hosts: Parameters<typeof startStandInInternet>[0],
  {
    theme = "dark",
    environment = {},
    prepareHome = async () => {},
  }: {
    readonly theme?: string;
    readonly environment?: NodeJS.ProcessEnv;
    /**
     * Runs before the application starts and before "user-data" is made. It must not create that
     * folder itself, as the `mkdir` after it fails on one that exists.
     */
    readonly prepareHome?: (home: string) => Promise<void>;
  } = {},
) => {
  const internet = await startStandInInternet(hosts);
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  const opened = join(home, "opened");
  const certificate = join(home, "certificate.pem");
  await writeFile(certificate, internet.certificate);
  await installBrowser(home, opened);
  await prepareHome(home);
  await mkdir(join(home, "user-data"));
  await writeFile(
    join(home, "user-data/ostrel-user-store.json"),
    JSON.stringify({
      preferences: { colorTheme: { matchSystemTheme: false, ostrelThemeId: `ostrel-${theme}` } },
    }),
  );

  const application = await openApplication({
    home,
    environment: {
      ...environment,
      HTTPS_PROXY: internet.address,
      NO_PROXY: "127.0.0.0/8,localhost",
      SSL_CERT_FILE: certificate,
    },
  });

  return {
    ...application,
    requests: internet.requests,
    setTroubleOf: internet.setTroubleOf,
    certificate,
    /** Does in the browser what the user does there who gets this code. */
    signInInBrowser: async (code: string) => {
      while (!existsSync(opened)) {
        await application.page.waitForTimeout(50);
      }

      const { searchParams } = new URL((await readFile(opened, "utf8")).trim());
      // Removed so that the next sign-in waits for a new address instead of reading this one
      // again.
      await rm(opened);
      const back = new URL(searchParams.get("redirect_uri") ?? "");
      back.searchParams.set("code", code);
      back.searchParams.set("state", searchParams.get("state") ?? "");
      // Only the call itself matters, so a redirect in the answer is not followed.
      await fetch(back, { redirect: "manual" });
    },
    // Takes the place of the application's own `close`. The application ends first, as it still
    // uses the proxy and the home.
    close: async () => {
      await application.close();
      await internet.stop();
      await rm(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
};
