import { createHash, generateKeyPairSync } from "node:crypto";

export type Certificate = { readonly key: string; readonly cert: string };

/**
 * The certificate under which this run serves its pages. The browser is told its key's hash when it
 * starts, so the hash comes at once and the certificate is made while the browser starts.
 */
export const createCertificate = (hostName: string) => {
  const { privateKey, publicKey } = generateKeyPairSync("ec", {
    namedCurve: "P-256",
    privateKeyEncoding: { type: "pkcs8", format: "pem" },
    publicKeyEncoding: { type: "spki", format: "pem" },
  });

  const publicKeyBytes = Buffer.from(publicKey.replaceAll(/-----.*-----|\s/g, ""), "base64");

  const make = async (): Promise<Certificate> => {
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

  return {
    publicKeyHash: createHash("sha256").update(publicKeyBytes).digest("base64"),
    certificate: make(),
  };
};
