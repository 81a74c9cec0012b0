import { configure } from "@testing-library/react";
import { inject } from "vitest";

configure({ asyncUtilTimeout: inject("waitingLimitMs") });

// test files share a browser: what one stores must not reach the next
localStorage.clear();
sessionStorage.clear();
