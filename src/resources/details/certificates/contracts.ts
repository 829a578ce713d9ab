import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

/** The facts that a certificate tells of itself. */
export type CertificateInformation = {
  /** Its parts stand on lines: "O=Shop\nCN=shop.example.com" */
  readonly subject: string;
  readonly issuer: string;
  readonly serialNumber: string;
  /** "DNS:shop.example.com, IP Address:10.0.0.1" */
  readonly subjectAltName: string;
  readonly validFrom: string;
  readonly validTo: string;
};

/** Takes the text of an X.509 certificate. Of several in one text, it reads the first. */
export const readCertificateInjectable =
  getSharedFunction<(certificate: string) => Promise<Result<CertificateInformation>>>(
    "read-certificate",
  );
