import { createHash, generateKeyPairSync } from "node:crypto";
import { createSecureContext, type SecureContext } from "node:tls";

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

/** A certificate for a server of ours on this computer. Without an authority it is one itself. */
export const makeCertificate = async (
  { privateKey, publicKey }: ServerKey,
  name: string,
  authority?: Certificate,
): Promise<Certificate> => {
  const { generate } = await import("selfsigned");
  const { cert } = await generate([{ name: "commonName", value: name }], {
    keyType: "ec",
    algorithm: "sha256",
    keyPair: { privateKey, publicKey },
    ...(authority && { ca: authority }),
    extensions: [
      { name: "basicConstraints", cA: !authority, critical: true },
      {
        name: "subjectAltName",
        altNames: [
          { type: 2, value: name },
          { type: 7, ip: "127.0.0.1" },
        ],
      },
    ],
  });

  return { key: privateKey, cert };
};

export type Certificates = {
  /** By this one all are known. */
  readonly own: Certificate;
  /** For a host below ours. */
  readonly getForHost: (name: string) => Promise<SecureContext>;
};

/**
 * Makes the certificates of our server. Each host has one of its own: the browser would put all hosts that
 * share one on one connection, and that carries only so many requests.
 */
export const makeCertificates = async (serverKey: ServerKey): Promise<Certificates> => {
  const own = await makeCertificate(serverKey, hostName);

  const made = new Map<string, Promise<SecureContext>>();

  return {
    own,
    getForHost: (name) => {
      const context =
        made.get(name) ?? makeCertificate(serverKey, name, own).then(createSecureContext);
      made.set(name, context);

      return context;
    },
  };
};
