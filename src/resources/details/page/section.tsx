import type { ReactNode } from "react";
import { DrawerTitle } from "#ui/components/drawer/rows.tsx";
import { ErrorBoundary } from "#ui/elements/error-boundaries/error-boundary.tsx";

/** A part of the details under a title of its own. */
export const Section = ({
  title,
  children,
}: {
  readonly title: string;
  readonly children: ReactNode;
}) => (
  <section aria-label={title}>
    <DrawerTitle>{title}</DrawerTitle>
    <ErrorBoundary>{children}</ErrorBoundary>
  </section>
);
