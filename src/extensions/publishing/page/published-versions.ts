import { make, provide } from "#core/container/injectable.ts";
import { publishingBlockedForInjectionToken } from "#extensions/local/contracts.ts";
import { fetchRegistryDocumentInjectable } from "#extensions/registry/contracts.ts";

const timeToKeepMs = 60_000;

/** The versions that are on npm, and so can't be published again. */
export const publishedVersionsInjectable = make("published-versions", (di) => {
  const published = new Set<string>();
  const asked = new Map<string, { readonly at: number; readonly versions: Promise<Set<string>> }>();

  const getVersions = (name: string) => {
    const known = asked.get(name);

    if (known && Date.now() - known.at < timeToKeepMs) {
      return known.versions;
    }

    const versions = di
      .inject(fetchRegistryDocumentInjectable)(name)
      // What npm doesn't know, or doesn't tell, can be tried.
      .then((document) => new Set(document.isOk ? Object.keys(document.value.versions) : []));
    asked.set(name, { at: Date.now(), versions });

    return versions;
  };

  return {
    publishingBlockedFor: async (name: string, version: string): Promise<string | undefined> =>
      published.has(`${name}@${version}`) || (await getVersions(name)).has(version)
        ? `Version ${version} is on npm already. Raise the version in its package.json to publish again.`
        : undefined,
    /** Npm may take a while until it tells of it. */
    markPublished: (name: string, version: string): void => {
      published.add(`${name}@${version}`);
    },
    /** Has npm asked anew. */
    forget: (name: string): void => {
      asked.delete(name);
    },
  };
});

export const publishingBlockedForInjectable = provide(
  publishingBlockedForInjectionToken,
  (di) => di.inject(publishedVersionsInjectable).publishingBlockedFor,
);
