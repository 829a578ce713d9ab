import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from "react";

/** In pixels: what is about to be scrolled into view. */
const margin = 300;

/** Draws what takes its time only once the user is near it. Until then, `style` keeps its place. */
export const OnceInView = ({
  style,
  children,
}: {
  readonly style: CSSProperties;
  readonly children: ReactNode;
}) => {
  const place = useRef<HTMLDivElement>(null);
  const [hasBeenInView, setHasBeenInView] = useState(false);

  useEffect(() => {
    const observer = new IntersectionObserver(
      ([entry]) => entry?.isIntersecting && setHasBeenInView(true),
      { scrollMargin: `${margin}px` } as IntersectionObserverInit,
    );

    if (place.current) {
      observer.observe(place.current);
    }

    return () => observer.disconnect();
  }, []);

  return hasBeenInView ? children : <div ref={place} style={style} />;
};
