import { useEffect } from "react";
import { Link, useLocation } from "react-router";
import { buttonLook } from "@/components/kit";

/** The page of every path that leads nowhere. Its texts are the same in every language. */
export function NotFound() {
  const { pathname } = useLocation();
  useEffect(() => {
    console.error("404 Error: User attempted to access non-existent route:", pathname);
  }, [pathname]);
  return (
    <main className="grid h-full place-content-center justify-items-center gap-3 p-6 text-center">
      <h1 className="text-[5rem] leading-none font-bold text-primary">404</h1>
      <p className="text-title text-muted-foreground">Oops! Page not found</p>
      <Link to="/" className={`${buttonLook()} mt-3`}>
        Return to Home
      </Link>
    </main>
  );
}
