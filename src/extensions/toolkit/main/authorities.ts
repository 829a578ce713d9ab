import { readFile } from "node:fs/promises";
import { resolve } from "node:path";
import { rootCertificates } from "node:tls";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  buildSettingInjectionToken,
  environmentVariablesInjectionToken,
} from "#core/platform/contracts.ts";
import { waitForShellEnvironmentInjectionToken } from "#settings/login-shell/contracts.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import { getAuthoritiesPathSegments } from "../contracts.ts";

const readText = (path: string | undefined) =>
  path ? readFile(path, "utf8").catch(() => "") : Promise.resolve("");

const findCertificates = (text: string) =>
  text.match(/-----BEGIN CERTIFICATE-----[^-]+-----END CERTIFICATE-----/g) ?? [];

/** The file with the authorities that npm is to trust in an extension. */
export const pathOfAuthoritiesInjectable = make("path-of-authorities-for-npm", (di) =>
  di.inject(joinPathsInjectionToken)(
    di.inject(homeDirectoryInjectionToken),
    ...getAuthoritiesPathSegments(
      di.inject(buildSettingInjectionToken, "OSTREL_EXTENSION_PACKAGES_PORT"),
    ),
  ),
);

/** Gives those that the user's npm trusts elsewhere: its own, the system's, and what he has added to them. */
export const readAuthoritiesOfNpmInjectable = make("read-authorities-of-npm", (di) => {
  const home = di.inject(homeDirectoryInjectionToken);
  const variables = di.inject(environmentVariablesInjectionToken);

  return async (): Promise<readonly string[]> => {
    await di.inject(waitForShellEnvironmentInjectionToken)();
    const { NODE_EXTRA_CA_CERTS, npm_config_cafile } = variables.get();
    // Certificates may stand in the settings themselves, with "\n" for a line break.
    const settings = (await readText(resolve(home, ".npmrc"))).replaceAll("\\n", "\n");
    const [, cafile] = settings.match(/^\s*cafile\s*=\s*"?([^"\n]+?)"?\s*$/m) ?? [];
    const added = await Promise.all(
      [NODE_EXTRA_CA_CERTS, npm_config_cafile, cafile?.replace(/^~(?=\/)/, home)].map(readText),
    );

    return [
      ...rootCertificates,
      ...((await di.inject(getCAsInjectionToken)()) ?? []),
      ...[settings, ...added].flatMap(findCertificates),
    ];
  };
});
