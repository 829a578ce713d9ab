/*
 * Shows a certificate, given as text, as rows of a drawer. `CertificateRows` hands the text to the
 * injected reader, keeps the result in its state and draws either the rows or the error. The
 * expiry badge needs nothing but the end date, so it can also be used on its own.
 */
import dayjs from "dayjs";
import relativeTime from "dayjs/plugin/relativeTime.js";
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import {
  type CertificateInformation,
  readCertificateInjectable,
} from "#resources/details/certificates/contracts.ts";
import { DrawerItem, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { LocaleDate } from "#ui/components/texts/dates.tsx";

// Adds `fromNow` to dayjs, which the Expires row calls; it has to run before the first row is
// drawn.
dayjs.extend(relativeTime);

/**
 * 30 days in milliseconds, 2,592,000,000, the unit in which `Date.parse` and `Date.now` count.
 */
const soon = 30 * 24 * 60 * 60 * 1_000;

/** Tells when a certificate has to be replaced. */
export const CertificateExpiryBadge = ({ validTo }: { readonly validTo: string }) => {
  const remaining = Date.parse(validTo) - Date.now();

  // With exactly 30 days left there is still no badge. With 29 days it warns, and from zero
  // downwards the certificate counts as expired.
  if (remaining >= soon) {
    return null;
  }

  return remaining > 0 ? (
    <Badge $backgroundColor="warningTint" $color="warning">
      <Icon smallest material="warning" /> Expires{"\u00a0"}soon
    </Badge>
  ) : (
    <Badge $backgroundColor="criticalTint" $color="critical">
      <Icon smallest material="error" /> Expired
    </Badge>
  );
};

/** The common name of whom a certificate is of, or all that is told of him. */
const getCommonName = (subject: string) => /^CN=(.*)$/m.exec(subject)?.[1] ?? subject;

const Rows = ({ certificate }: { readonly certificate: CertificateInformation }) => {
  const { subject, issuer, serialNumber, subjectAltName, validFrom, validTo } = certificate;
  // An empty text splits into [""], which has length 1 just like a single name, so the row of
  // alternative names appears from two names on.
  const names = subjectAltName.split(", ");

  return (
    <>
      <DrawerItem name="Common Name (CN)">{getCommonName(subject)}</DrawerItem>
      {names.length > 1 && (
        <DrawerItem name="Subject Alternative Names (SAN)" labelsOnly>
          {names.map((name) => (
            <Badge key={name} label={name} />
          ))}
        </DrawerItem>
      )}
      <DrawerItem name="Issuer">{getCommonName(issuer)}</DrawerItem>
      <DrawerItem name="Serial Number">{serialNumber}</DrawerItem>
      <DrawerItem name="Not before">
        <LocaleDate date={validFrom} />
      </DrawerItem>
      <DrawerItem name="Expires">
        {dayjs(validTo).fromNow()} (<LocaleDate date={validTo} />){" "}
        <CertificateExpiryBadge validTo={validTo} />
      </DrawerItem>
    </>
  );
};

/** The rows about a certificate, given as its text. */
export const CertificateRows = ({ text }: { readonly text: string }) => {
  const readCertificate = useInject(readCertificateInjectable);
  const [read, setRead] = useState<Result<CertificateInformation>>();

  // Reads again whenever the text changes. Reading is asynchronous, so the first drawing always
  // happens without a result.
  useEffect(() => {
    void readCertificate(text).then(setRead);
  }, [readCertificate, text]);

  // Until the first result arrives there is neither a certificate nor an error to show.
  if (!read) {
    return null;
  }

  return read.isOk ? (
    <Rows certificate={read.value} />
  ) : (
    <NoItemsDetailItem>
      The certificate could not be read: {formatUnknownError(read.error)}
    </NoItemsDetailItem>
  );
};
