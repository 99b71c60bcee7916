import type { HttpInterceptorFn } from '@angular/common/http';
export const HttpTokenInterceptor: HttpInterceptorFn = (request, next) => next(request);
