/** Servers to which the development server forwards requests, by the address of the request. */
declare const proxy: Record<string, { target: string; changeOrigin: boolean }>;
export default proxy;
