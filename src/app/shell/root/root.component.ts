import { Component } from '@angular/core';

@Component({ selector: 'kelda-root', template: '' })
export class RootComponent {}
