/*
 * Runs npm with a configuration, registry, proxy and certificates that the application chooses, in
 * a directory under its user data. `runNpmInPublishingSessionInjectable` gathers these anew for
 * each command and adds them to the caller's arguments, so that signing in, publishing and signing
 * out all work on one npmrc. Reading the account and signing out are small commands on top of it.
 */
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { type NpmOptions, runNpmInjectable } from "#extensions/development/contracts.ts";
import {
  httpsProxyUserPreferenceInjectionToken,
  readProxyAddress,
  resolveSystemProxyInjectionToken,
} from "#settings/proxies/contracts.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import {
  ensureDirectoryInjectable,
  removeFileIfExistsInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";

// An npm of the application's own: its sign-in and its settings are apart from those of the user

export const publishingDirectoryInjectable = make("publishing-directory", async (di) => {
  // npm keeps its sign-in token in the npmrc here, hence mode 0o700, which lets nobody but the
  // owner list or enter the directory.
  const path = di.inject(joinPathsInjectionToken)(
    await di.inject(directoryForUserDataInjectionToken),
    "extension-publishing",
  );
  unwrapResult(await di.inject(ensureDirectoryInjectable)(path, { mode: 0o700 }));

  return path;
});

/**
 * Also the address for which the system's proxy is looked up, so a build with another registry
 * gets the proxy that fits it.
 */
export const npmRegistryInjectable = make(
  "npm-registry-to-publish-to",
  (di) =>
    di.inject(buildSettingInjectionToken, "OSTREL_NPM_REGISTRY") || "https://registry.npmjs.org/",
);

export const npmWebsiteInjectable = make(
  "npm-website",
  (di) => di.inject(buildSettingInjectionToken, "OSTREL_NPM_WEBSITE") || "https://www.npmjs.com",
);

/**
 * The keys are the words of proxy scripts, in capitals. DIRECT is left out on purpose: without a
 * scheme there is no proxy address.
 */
const proxySchemes: Readonly<Record<string, string>> = {
  PROXY: "http",
  HTTP: "http",
  HTTPS: "https",
  SOCKS: "socks",
  SOCKS4: "socks4",
  SOCKS5: "socks5",
};

/** The address of a proxy that a proxy script names, or nothing for a direct connection. */
const toProxyAddress = (answer: string): string | undefined => {
  // Only the first choice counts. "PROXY localhost:8080; DIRECT" is cut to "PROXY localhost:8080",
  // and so gives the scheme http with the host localhost:8080. A plain "DIRECT" has no host and
  // gives nothing.
  const [kind = "", host] = answer.split(";")[0]?.trim().split(/\s+/) ?? [];
  const scheme = proxySchemes[kind.toUpperCase()];

  return scheme && host ? `${scheme}://${host}` : undefined;
};

export const findProxyForNpmInjectable = make("find-proxy-for-npm", (di) => async () => {
  const preferred = readProxyAddress(
    (await di.inject(httpsProxyUserPreferenceInjectionToken)).get(),
  );

  // The user's preference wins, and the system isn't asked at all then.
  if (preferred) {
    return preferred;
  }

  // A lookup that fails counts as having no proxy, so npm is still run.
  try {
    return toProxyAddress(
      await di.inject(resolveSystemProxyInjectionToken)(di.inject(npmRegistryInjectable)),
    );
  } catch {
    return undefined;
  }
});

export const runNpmInPublishingSessionInjectable = make("run-npm-in-publishing-session", (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const writeFile = di.inject(writeFileAtomicallyInjectionToken);
  const runNpm = di.inject(runNpmInjectable);

  return async (
    args: readonly string[],
    options: Pick<NpmOptions, "onLine" | "settings" | "stopAtPrompt" | "signal"> = {},
  ) => {
    // Both files have to be written before npm starts, as the arguments below point to them.
    const directory = await di.inject(publishingDirectoryInjectable);
    const globalConfig = joinPaths(directory, "global-npmrc");
    const [proxy, certificates] = await Promise.all([
      di.inject(findProxyForNpmInjectable)(),
      di.inject(getCAsInjectionToken)(),
    ]);
    const certificatesFile = joinPaths(directory, "ca.pem");
    // Pointing npm to a global configuration in this directory keeps it from reading the one of
    // the user's own npm.
    unwrapResult(await writeFile(globalConfig, ""));

    // Without certificates `--cafile` is left out too, and npm falls back on its own.
    if (certificates) {
      unwrapResult(await writeFile(certificatesFile, certificates.join("\n")));
    }

    // A proxy that was found replaces one of the same name in the caller's settings. The pseudo
    // terminal is there just for callers that read line by line, as `runWithPage` does.
    return runNpm(
      [
        ...args,
        ...["--userconfig", joinPaths(directory, "npmrc")],
        ...["--globalconfig", globalConfig],
        ...["--registry", di.inject(npmRegistryInjectable)],
        ...(certificates ? ["--cafile", certificatesFile] : []),
        "--color=false",
        "--progress=false",
      ],
      {
        ...options,
        // A proxy's address may hold a password.
        settings: { ...options.settings, ...(proxy && { proxy, https_proxy: proxy }) },
        cwd: directory,
        isolated: true,
        withPseudoTerminal: options.onLine !== undefined,
      },
    );
  };
});

/** Ends the sign-in, also where the registry can't be told. */
export const signOutOfNpmInjectable = make("sign-out-of-npm", (di) => async () => {
  // Comes first because npm needs the token in npmrc to have the registry revoke it. The exit code
  // isn't looked at, so the file is removed after a failed logout as well.
  await di.inject(runNpmInPublishingSessionInjectable)(["logout"]);
  await di.inject(removeFileIfExistsInjectionToken)(
    di.inject(joinPathsInjectionToken)(await di.inject(publishingDirectoryInjectable), "npmrc"),
  );
});

/** The name of the account that is signed in, if there is one. */
export const readNpmAccountInjectable = make("read-npm-account", (di) => async () => {
  const { exitCode, standardOutput } = await di.inject(runNpmInPublishingSessionInjectable)([
    "whoami",
  ]);

  // npm ends the name with a line break, which is trimmed. Blank output counts as no account.
  return exitCode === 0 ? standardOutput.trim() || undefined : undefined;
});
