/*
 * Describes npm packages in memory, complete enough to be packed, published and searched for. One
 * function fills in everything a caller leaves out, including a working entry point, a readme and
 * pictures drawn from the name, and the list at the end is built with it. That list is in the
 * order of publishing: where a name occurs twice, as `pod-notes` does with 1.0.0 and 1.1.0, the
 * later entry is the one a registry ends up showing as the latest. A small PNG encoder serves
 * callers that need a bitmap instead of the SVG pictures.
 */
import { deflateSync } from "node:zlib";

// Extensions of our own, for a registry to try the marketplace with

export type PublishedExtension = {
  readonly name: string;
  readonly version: string;
  readonly description: string;
  readonly license?: string;
  readonly publisher: string;
  /** Of the last month. */
  readonly downloads: number;
  /**
   * The message for whoever installs it. Left undefined, the version isn't marked at all.
   */
  readonly deprecated?: string;
  /**
   * Laid over the generated `package.json` when publishing, key by key, so it can replace any
   * default there.
   */
  readonly manifest?: Readonly<Record<string, unknown>>;
  /** Beside `package.json`, by their paths. */
  readonly files: Readonly<Record<string, string | Buffer | { readonly linkTo: string }>>;
};

/** Shows a text in the status bar. */
export const getStatusBarCode = (name: string, text: string): string => `
const { getFeature } = require("@k8sostrel/feature-core");
const { getInjectable2 } = require("@k8sostrel/injectable");
const { statusBarItemInjectionToken } = require("@k8sostrel/status-bar-contracts");

exports.feature = getFeature({
  id: ${JSON.stringify(name)},
  register: (di) =>
    di.register(
      getInjectable2({
        id: "status-bar-item",
        injectionToken: statusBarItemInjectionToken,
        instantiate: () => () => ({ Component: () => ${JSON.stringify(text)}, position: "right", orderNumber: 90 }),
      }),
    ),
});`;

/** A picture of two colours, as SVG. */
const getPicture = (width: number, height: number, hue: number, letter: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 65% 45%)"/><stop offset="1" stop-color="hsl(${hue + 50} 65% 30%)"/></linearGradient></defs><rect width="${width}" height="${height}" rx="${height / 12}" fill="url(#g)"/><text x="50%" y="54%" dominant-baseline="middle" text-anchor="middle" font-family="sans-serif" font-weight="bold" font-size="${height / 2}" fill="white">${letter}</text></svg>`;

/** The smallest PNG of one colour. */
export const onePixel = (red: number, green: number, blue: number): Buffer => {
  // The CRC-32 that PNG prescribes, worked out bit by bit without a table, which is fast enough
  // for a few bytes.
  const crcOf = (bytes: Buffer) => {
    // All 32 bits set, which JavaScript holds as -1. The complement at the end belongs to the same
    // definition.
    let crc = ~0;

    for (const byte of bytes) {
      crc ^= byte;

      for (let bit = 0; bit < 8; bit += 1) {
        // The lowest bit decides whether the polynomial is mixed in. The shift has to be `>>>`,
        // since `>>` would copy the sign bit into the top.
        crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
      }
    }

    // Bitwise operators give signed numbers, and `writeUInt32BE` throws on a negative one. `>>> 0`
    // makes the same bits unsigned.
    return ~crc >>> 0;
  };
  // Frames data as PNG wants it: length, type, data, checksum. The length counts the data alone,
  // while the checksum covers the type as well. An empty chunk such as `IEND` is thus 4 + 4 + 0 +
  // 4 = 12 bytes long, with a length of 0.
  const toChunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const length = Buffer.alloc(4);
    length.writeUInt32BE(data.length);
    const crc = Buffer.alloc(4);
    crc.writeUInt32BE(crcOf(body));

    return Buffer.concat([length, body, crc]);
  };

  // The signature comes first, then header, pixels and end, in the order that decoders insist on.
  // The deflated row has one byte for its filter before the three of the colour. Each colour has
  // to be from 0 to 255, as `Buffer.from` keeps only the low eight bits.
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    toChunk("IHDR", Buffer.from([0, 0, 0, 1, 0, 0, 0, 1, 8, 2, 0, 0, 0])),
    toChunk("IDAT", deflateSync(Buffer.from([0, red, green, blue]))),
    toChunk("IEND", Buffer.alloc(0)),
  ]);
};

/**
 * `text` and `readme` only shape the default files and don't appear in the result. A file given
 * under the same path wins over them.
 */
type Options = Partial<Omit<PublishedExtension, "name" | "files">> & {
  readonly text?: string;
  readonly readme?: string;
  readonly files?: PublishedExtension["files"];
};

/**
 * Manifest and files are merged one level deep: a given key replaces the default as a whole.
 * Version 2.0.0 of `tomorrow` passes `dependencies` with one entry, so the default entry for
 * `feature-core` is gone there rather than kept beside it. `deprecated` has no default and travels
 * in `further`.
 */
export const getExtension = (
  name: string,
  {
    version = "1.0.0",
    description = `Shows ${name} in the status bar.`,
    license = "MIT",
    publisher = "anna",
    downloads = 100,
    text = `${name} ${version}`,
    readme = `# ${name}\n\n${description}\n\n![Its banner](assets/banner.svg)\n\n## Usage\n\nInstall it, and look at the status bar.\n\n| Key | What it does |\n|---|---|\n| \`a\` | Something |\n`,
    manifest,
    files,
    ...further
  }: Options = {},
): PublishedExtension => {
  const letter = (/([a-z])[^/]*$/.exec(name)?.[1] ?? "e").toUpperCase();
  // A hash of the name, so that an extension keeps its colour across versions and runs. For `ab`:
  // 7 * 31 + 97 = 314, then 314 * 31 + 98 = 9832, and 9832 % 360 = 112.
  const hue = (Array.from(name).reduce((sum, sign) => sum * 31 + sign.charCodeAt(0), 7) % 360) | 0;

  return {
    ...further,
    name,
    version,
    description,
    license,
    publisher,
    downloads,
    manifest: {
      author: { name: publisher, email: `${publisher}@makers.test` },
      repository: {
        type: "git",
        url: `git+https://github.com/${publisher}/${name.replace(/.*\//, "")}.git`,
      },
      ostrelExtension: { icon: "assets/icon.svg", banner: "assets/banner.svg" },
      dependencies: { "@k8sostrel/injectable": "*", "@k8sostrel/feature-core": "*" },
      ...manifest,
    },
    files: {
      "dist/index.js": getStatusBarCode(name, text),
      "README.md": readme,
      "CHANGELOG.md": `# Changes\n\n## ${version}\n\n- It is better than before.\n`,
      "assets/icon.svg": getPicture(64, 64, hue, letter),
      "assets/banner.svg": getPicture(640, 320, hue, letter),
      ...files,
    },
  };
};

/** The extensions to find when there is no other registry to look at. */
export const someExtensions: readonly PublishedExtension[] = [
  getExtension("pod-notes", {
    version: "1.0.0",
    description: "Keeps notes beside your pods, for the colleague who is on call next.",
    downloads: 48_210,
    publisher: "anna",
  }),
  getExtension("pod-notes", {
    version: "1.1.0",
    description: "Keeps notes beside your pods, for the colleague who is on call next.",
    downloads: 48_210,
    publisher: "anna",
  }),
  getExtension("@harbor-lights/cost-alerts", {
    version: "3.4.1",
    description:
      "Tells when a namespace costs more than it did last week, and what has changed in it.",
    downloads: 22_904,
    publisher: "harbor-lights",
    license: "Apache-2.0",
  }),
  getExtension("yaml-quotes", {
    description:
      "Finds the values in your manifests that YAML reads as something else than you meant.",
    downloads: 12_077,
    publisher: "bertil",
  }),
  getExtension("night-shift", {
    version: "0.9.2",
    description: "Dims everything but what is broken.",
    downloads: 8_411,
    publisher: "carla",
    license: "GPL-3.0-only",
  }),
  getExtension("release-party", {
    version: "2.0.0",
    description: "Rings a bell when a deployment is through.",
    downloads: 5_020,
    publisher: "anna",
  }),
  getExtension("@harbor-lights/tides", {
    version: "1.2.0",
    description: "Draws how busy your nodes are over the day.",
    downloads: 3_333,
    publisher: "harbor-lights",
    license: "Apache-2.0",
  }),
  getExtension("label-maker", {
    description: "Suggests labels from those that your other objects have.",
    downloads: 2_048,
    publisher: "dimitri",
  }),
  getExtension("old-faithful", {
    version: "1.0.0",
    description: "Restarts what has not restarted for long.",
    downloads: 1_200,
    publisher: "bertil",
    deprecated: "Use release-party instead.",
  }),
  getExtension("tomorrow", {
    version: "1.0.0",
    description: "Needs what Ostrel does not have yet.",
    downloads: 800,
    publisher: "carla",
  }),
  getExtension("tomorrow", {
    version: "2.0.0",
    description: "Needs what Ostrel does not have yet.",
    downloads: 800,
    publisher: "carla",
    manifest: { dependencies: { "@k8sostrel/injectable": "^99.0.0" } },
  }),
  getExtension("quiet-hours", {
    description: "Holds notifications back while you present.",
    downloads: 612,
    publisher: "dimitri",
    license: "MIT",
  }),
  getExtension("kube-haiku", {
    version: "5.7.5",
    description: "Events as poems. Five, seven, five.",
    downloads: 575,
    publisher: "carla",
  }),
  getExtension("namespace-map", {
    version: "0.3.0",
    description: "Who talks to whom, as a map.",
    downloads: 87,
    publisher: "anna",
    license: "ISC",
  }),
];
