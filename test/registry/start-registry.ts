/*
 * Starts a Verdaccio registry on a port of its own and puts a second server before it, whose
 * address is the one handed out. The front answers searches, download counts and package pages
 * from the list of what was published, and forwards the rest, so packages and archives come from
 * the real registry. Publishing goes through the front as well and adds to that list once the
 * registry has accepted. Tests steer the front while it runs through `state`, and read from
 * `requests` what was asked of it.
 */
import { createHash } from "node:crypto";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import { createServer, request as sendRequest } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { buffer } from "node:stream/consumers";
import { gzipSync } from "node:zlib";
import { pack } from "tar-stream";
import { runServer } from "verdaccio";
import { type PublishedExtension, someExtensions } from "./extensions.ts";

const day = 24 * 60 * 60_000;

/**
 * Packs what `npm pack` would: a gzipped tar with everything beneath `package/`. A link is an
 * entry without content that only names its target.
 */
const getArchive = async ({ files }: PublishedExtension, manifest: object) => {
  const archive = pack();
  archive.entry({ name: "package/package.json" }, JSON.stringify(manifest, undefined, 2));

  for (const [path, content] of Object.entries(files)) {
    if (typeof content === "string" || Buffer.isBuffer(content)) {
      archive.entry({ name: `package/${path}` }, content);
    } else {
      archive.entry({ name: `package/${path}`, type: "symlink", linkname: content.linkTo });
    }
  }

  // Marks the end of the archive. Without it the stream stays open and reading it below never
  // finishes.
  archive.finalize();

  return gzipSync(await buffer(archive));
};

/**
 * A real registry on loopback with extensions of ours. In front of it stand-ins answer what it can't: searches by
 * keyword, counts of downloads, and the pages of a web site.
 */
export const startRegistry = async (
  extensions: readonly PublishedExtension[] = someExtensions,
  { port = 0 }: { readonly port?: number } = {},
) => {
  const storage = await mkdtemp(join(tmpdir(), "ostrel-registry-"));
  // With no uplinks, a package that isn't here is not looked up in another registry. Everybody may
  // publish, so tests need no account. The size limit has to leave room for archives in base64,
  // which turns 3 bytes into 4.
  const registry = await runServer({
    storage,
    self_path: join(storage, "config.yaml"),
    auth: { htpasswd: { file: join(storage, "htpasswd") } },
    uplinks: {},
    packages: { "**": { access: "$all", publish: "$all", unpublish: "$all" } },
    max_body_size: "100mb",
    log: { type: "stdout", level: "fatal" },
  } as never);
  await once(registry.listen(0, "127.0.0.1"), "listening");
  const registryPort = (registry.address() as AddressInfo).port;
  // In the order of publishing, which decides what counts as the latest.
  const published: PublishedExtension[] = [];
  // Method and raw address of each request to the front, including the publishing at the start and
  // those that got no answer while it was down.
  const requests: string[] = [];
  const state = {
    /** Changes an answer of the registry, as somebody on the way could. */
    spoil: undefined as ((path: string, body: Buffer) => Buffer | Promise<Buffer>) | undefined,
    isDown: false,
  };

  // A map keeps the last value for a key, so each name is left with the version published last,
  // which need not be the highest. The most downloaded comes first.
  const getLatest = () =>
    [...new Map(published.map((extension) => [extension.name, extension])).values()].sort(
      (one, other) => other.downloads - one.downloads,
    );

  const search = (address: URL, host: string) => {
    const text = address.searchParams.get("text") ?? "";
    const size = Number(address.searchParams.get("size") ?? 20);
    const from = Number(address.searchParams.get("from") ?? 0);
    const found = getLatest().filter(({ name, manifest }) => {
      const [, kind, wanted = ""] = /^(keywords|scope):(.*)$/.exec(text) ?? [];

      if (kind === "scope") {
        return name.startsWith(`@${wanted}/`);
      }

      // The same default that `publish` writes into the manifest, so both agree on what a package
      // without keywords has.
      const keywords = (manifest?.keywords as readonly string[] | undefined) ?? [
        "ostrel-extension",
      ];

      return kind
        ? wanted.split(",").some((keyword) => keywords.includes(keyword))
        : name.includes(text);
    });

    // `total` counts all that was found, not just this page. Dates are made up, nine days further
    // back with each rank: the first result from 20 on is 180 days old. `Object` allows for a
    // manifest without a repository, whose link is then left out of the JSON.
    return {
      total: found.length,
      objects: found.slice(from, from + size).map((extension, index) => ({
        downloads: { monthly: extension.downloads, weekly: Math.round(extension.downloads / 4) },
        package: {
          name: extension.name,
          version: extension.version,
          description: extension.description,
          license: extension.license,
          keywords: extension.manifest?.keywords ?? ["ostrel-extension"],
          date: new Date(Date.now() - (from + index) * 9 * day).toISOString(),
          publisher: {
            username: extension.publisher,
            email: `${extension.publisher}@makers.test`,
          },
          links: {
            npm: `http://${host}/package/${extension.name}`,
            repository: Object(extension.manifest?.repository).url,
          },
        },
      })),
    };
  };

  const countDownloads = (path: string) => {
    const [, name = ""] = /^\/downloads\/range\/[^/]+\/(.*)$/.exec(path) ?? [];
    const [, nameOfVersions = ""] = /^\/versions\/([^/]+)\/last-week$/.exec(path) ?? [];
    const wanted = decodeURIComponent(name || nameOfVersions);
    const ofName = published.filter((extension) => extension.name === wanted);
    // An unknown name gets counts of zero, not an error.
    const monthly = ofName.at(-1)?.downloads ?? 0;

    // Invented but repeatable numbers. With 48210 a month, the two versions of `pod-notes` get
    // 12053 and 24105 for the week. The range has 365 days and ends yesterday. It rises with a
    // ripple, from 643 on the first day, and the factor can't fall below 0.2, so no count is
    // negative.
    return nameOfVersions
      ? {
          package: wanted,
          downloads: Object.fromEntries(
            ofName.map(({ version }, index) => [version, Math.round((monthly / 4) * (index + 1))]),
          ),
        }
      : {
          package: wanted,
          downloads: Array.from({ length: 365 }, (_, index) => ({
            day: new Date(Date.now() - (365 - index) * day).toISOString().slice(0, 10),
            downloads: Math.round((monthly / 30) * (0.4 + index / 365 + Math.sin(index / 3) / 5)),
          })),
        };
  };

  const front = createServer((request, response) => {
    const address = new URL(request.url ?? "/", "http://registry");
    const path = address.pathname;
    const host = request.headers.host ?? "";
    requests.push(`${request.method} ${request.url}`);

    const sendJson = (answer: unknown) =>
      response.writeHead(200, { "content-type": "application/json" }).end(JSON.stringify(answer));

    if (state.isDown) {
      // Drops the connection without any status, as a server that is gone would.
      request.socket.destroy();
    } else if (path === "/-/v1/search") {
      sendJson(search(address, host));
    } else if (/^\/(?:downloads|versions)\//.test(path)) {
      sendJson(countDownloads(path));
    } else if (path.startsWith("/package/")) {
      response.writeHead(200, { "content-type": "text/plain" }).end(`The page of ${path.slice(9)}`);
    } else {
      // The address is passed on as it came, so an encoded slash in a scoped name stays encoded.
      // While answers are spoiled, the registry is asked for uncompressed ones, so that `spoil`
      // gets plain bytes.
      const passedOn = sendRequest(
        {
          port: registryPort,
          host: "127.0.0.1",
          path: request.url,
          method: request.method,
          headers: { ...request.headers, ...(state.spoil && { "accept-encoding": "identity" }) },
        },
        async (answer) => {
          if (!state.spoil) {
            response.writeHead(answer.statusCode ?? 500, answer.headers);
            answer.pipe(response);

            return;
          }

          const body = await state.spoil(decodeURIComponent(path), await buffer(answer));
          // The changed body may have another length, so the headers that describe the old framing
          // must go. Node then sets its own.
          const { "content-length": _, "transfer-encoding": __, ...headers } = answer.headers;
          response.writeHead(answer.statusCode ?? 500, headers).end(body);
        },
      );
      passedOn.on("error", () => response.destroy());
      request.pipe(passedOn);
    }
  });
  await once(front.listen(port, "127.0.0.1"), "listening");
  const address = `http://127.0.0.1:${(front.address() as AddressInfo).port}`;

  /** Puts a version into the registry, as `npm publish` does. */
  const publish = async (extension: PublishedExtension) => {
    const { name, version, description, license, deprecated } = extension;
    // The extension's own manifest comes last, so it can replace the keywords or the entry point.
    const manifest = {
      name,
      version,
      description,
      license,
      keywords: ["ostrel-extension"],
      main: "dist/index.js",
      ...extension.manifest,
    };
    const archive = await getArchive(extension, manifest);
    const file = `${name}-${version}.tgz`;
    // Both checksums are of the compressed bytes, exactly those attached below. Clients compare
    // them with what they download.
    const dist = {
      integrity: `sha512-${createHash("sha512").update(archive).digest("base64")}`,
      shasum: createHash("sha1").update(archive).digest("hex"),
      tarball: `${address}/${name}/-/${file}`,
    };
    // The encoded slash keeps scope and name in one segment of the path.
    const response = await fetch(`${address}/${name.replace("/", "%2f")}`, {
      method: "PUT",
      headers: { "content-type": "application/json" },
      body: JSON.stringify({
        _id: name,
        name,
        description,
        "dist-tags": { latest: version },
        versions: {
          [version]: {
            ...manifest,
            _id: `${name}@${version}`,
            dist,
            ...(deprecated !== undefined && { deprecated }),
          },
        },
        _attachments: {
          [file]: {
            content_type: "application/octet-stream",
            data: archive.toString("base64"),
            length: archive.length,
          },
        },
      }),
    });

    if (!response.ok) {
      throw new Error(`The registry refused ${name}@${version}: ${await response.text()}`);
    }

    // Only after the registry has accepted, so searches don't find what can't be installed.
    published.push(extension);
  };

  // One after the other, since each publish moves the `latest` tag to its version. In parallel,
  // `pod-notes` could end up at 1.0.0.
  for (const extension of extensions) {
    await publish(extension);
  }

  return {
    address,
    publish,
    /** Has searches find what somebody else has published. */
    announce: (extension: PublishedExtension) => published.push(extension),
    requests,
    state,
    environment: {
      OSTREL_NPM_REGISTRY: address,
      OSTREL_NPM_WEBSITE: address,
      OSTREL_NPM_DOWNLOADS: address,
    },
    stop: async () => {
      front.closeAllConnections();
      registry.closeAllConnections();
      await Promise.all([
        new Promise((resolve) => front.close(resolve)),
        new Promise((resolve) => registry.close(resolve)),
      ]);
      // Last, when neither server can still be serving from the folder.
      await rm(storage, { recursive: true, force: true, maxRetries: 5 });
    },
  };
};
