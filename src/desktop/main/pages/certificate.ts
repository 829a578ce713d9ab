import { createHash, generateKeyPairSync } from "node:crypto";

export type Certificate = { readonly key: string; readonly cert: string };

/**
 * The key under which this run serves its pages. The browser is told its hash when it starts; the
 * certificate takes longer and can be made meanwhile.
 */
export const createServerKey = (hostName: string) => {
  const { privateKey, publicKey } = generateKeyPairSync("ec", {
    namedCurve: "P-256",
    privateKeyEncoding: { type: "pkcs8", format: "pem" },
    publicKeyEncoding: { type: "spki", format: "pem" },
  });

  const publicKeyBytes = Buffer.from(publicKey.replaceAll(/-----.*-----|\s/g, ""), "base64");

  const makeCertificate = async (): Promise<Certificate> => {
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
    makeCertificate,
  };
};
