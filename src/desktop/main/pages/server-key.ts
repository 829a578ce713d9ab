import { createHash, generateKeyPairSync } from "node:crypto";

/** The name under which the browser finds this machine's own pages. */
export const hostName = "ostrel.localhost";

export type ServerKey = {
  readonly privateKey: string;
  readonly publicKey: string;
  /** By this the browser knows our server, whoever else answers in its place. */
  readonly publicKeyHash: string;
};

export type Certificate = { readonly key: string; readonly cert: string };

/** The key under which this run serves its pages. */
export const createServerKey = (): ServerKey => {
  const { privateKey, publicKey } = generateKeyPairSync("ec", {
    namedCurve: "P-256",
    privateKeyEncoding: { type: "pkcs8", format: "pem" },
    publicKeyEncoding: { type: "spki", format: "pem" },
  });
  const publicKeyBytes = Buffer.from(publicKey.replaceAll(/-----.*-----|\s/g, ""), "base64");

  return {
    privateKey,
    publicKey,
    publicKeyHash: createHash("sha256").update(publicKeyBytes).digest("base64"),
  };
};

export const makeCertificate = async ({
  privateKey,
  publicKey,
}: ServerKey): Promise<Certificate> => {
  const { generate } = await import("selfsigned");
  const { cert } = await generate([{ name: "commonName", value: hostName }], {
    keyType: "ec",
    algorithm: "sha256",
    keyPair: { privateKey, publicKey },
    extensions: [
      {
        name: "subjectAltName",
        altNames: [
          { type: 2, value: hostName },
          { type: 2, value: `*.${hostName}` },
          { type: 7, ip: "127.0.0.1" },
        ],
      },
    ],
  });

  return { key: privateKey, cert };
};
