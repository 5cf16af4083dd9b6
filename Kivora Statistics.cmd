@pushd "%~dp0"
@call npm start
@if errorlevel 1 pause
