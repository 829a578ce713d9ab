/*
 * Generates a certificate authority in memory and signs server and client certificates with it.
 * Each call of createAuthority makes a new key pair, which both signing functions share through
 * their closure; callers receive the authority's certificate but not its key. A signed certificate
 * therefore verifies only against the cert that came from the same call.
 */
import { generate } from "selfsigned";

export type Certificate = { readonly key: string; readonly cert: string };

const options = { keyType: "ec", algorithm: "sha256" } as const;

/** An authority of its own, and the certificates it signs. */
export const createAuthority = async () => {
  const { private: key, cert } = await generate([{ name: "commonName", value: "kubernetes" }], {
    ...options,
    extensions: [
      { name: "basicConstraints", cA: true, critical: true },
      { name: "keyUsage", keyCertSign: true, digitalSignature: true, critical: true },
    ],
  });

  return {
    cert,
    /** For a server on this machine. */
    signServer: async (): Promise<Certificate> => {
      const signed = await generate([{ name: "commonName", value: "kube-apiserver" }], {
        ...options,
        ca: { key, cert },
        extensions: [
          { name: "keyUsage", digitalSignature: true, critical: true },
          { name: "extKeyUsage", serverAuth: true },
          {
            name: "subjectAltName",
            altNames: [
              { type: 2, value: "localhost" },
              { type: 7, ip: "127.0.0.1" },
            ],
          },
        ],
      });

      return { key: signed.private, cert: signed.cert };
    },
    /** For a user: the certificate names them and their group. */
    signUser: async (name: string, group: string): Promise<Certificate> => {
      // Kubernetes takes the common name as the user and the organization as the group, so the
      // subject alone carries the identity.
      const signed = await generate(
        [
          { name: "organizationName", value: group },
          { name: "commonName", value: name },
        ],
        {
          ...options,
          ca: { key, cert },
          extensions: [
            { name: "keyUsage", digitalSignature: true, critical: true },
            { name: "extKeyUsage", clientAuth: true },
          ],
        },
      );

      return { key: signed.private, cert: signed.cert };
    },
  };
};
